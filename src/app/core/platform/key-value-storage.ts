import { isPhone } from './platform';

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

// Hand the module on, never the plug-in: a promise takes a plug-in for another promise and waits forever.
const plugin = () => import('@aparajita/capacitor-secure-storage');

const phoneStorage: KeyValueStorage = {
  async load() {
    const { SecureStorage: keystore } = await plugin();
    const keys = await keystore.keys();
    return Promise.all(
      keys.map(async (key): Promise<[string, string]> => [
        key,
        (await keystore.getItem(key)) ?? 'null',
      ]),
    );
  },
  set: async (key, text) => (await plugin()).SecureStorage.setItem(key, text),
  remove: async (key) => (await plugin()).SecureStorage.removeItem(key),
};

export const keyValueStorage = (): KeyValueStorage => (isPhone() ? phoneStorage : browserStorage);
