import { Capacitor } from '@capacitor/core';

/** Texts by key that survive a restart: the phone's keystore, or the browser's storage. */
export interface KeyValueStorage {
  load(): Promise<[key: string, text: string][]>;
  set(key: string, text: string): Promise<unknown>;
  remove(key: string): Promise<unknown>;
}

const PREFIX = 'store.';

const browserStorage: KeyValueStorage = {
  load: () =>
    Promise.resolve(
      Object.entries(localStorage)
        .filter(([key]) => key.startsWith(PREFIX))
        .map(([key, text]) => [key.slice(PREFIX.length), text as string]),
    ),
  set: (key, text) => Promise.resolve(localStorage.setItem(PREFIX + key, text)),
  remove: (key) => Promise.resolve(localStorage.removeItem(PREFIX + key)),
};

const plugin = () => import('@aparajita/capacitor-secure-storage').then((m) => m.SecureStorage);

const phoneStorage: KeyValueStorage = {
  async load() {
    const keystore = await plugin();
    const keys = await keystore.keys();
    return Promise.all(
      keys.map(async (key): Promise<[string, string]> => [
        key,
        (await keystore.getItem(key)) ?? 'null',
      ]),
    );
  },
  set: async (key, text) => (await plugin()).setItem(key, text),
  remove: async (key) => (await plugin()).removeItem(key),
};

export const keyValueStorage = (): KeyValueStorage =>
  Capacitor.isNativePlatform() ? phoneStorage : browserStorage;
