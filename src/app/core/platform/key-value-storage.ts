import { isIos, isPhone } from './platform';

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
    const [keys, leftOver] = await Promise.all([keystore.keys(), isIos() && isNewlyInstalled()]);
    if (leftOver) {
      await Promise.all(keys.map((key) => keystore.removeItem(key)));
      return [];
    }
    const entries = await Promise.all(
      keys.map(async (key) => [key, await keystore.getItem(key).catch(() => null)] as const),
    );
    // One that can't be deciphered any more must not cost the user the others.
    return entries.filter((entry): entry is [string, string] => entry[1] !== null);
  },
  set: async (key, text) => (await plugin()).SecureStorage.setItem(key, text),
  remove: async (key) => (await plugin()).SecureStorage.removeItem(key),
};

export const keyValueStorage = (): KeyValueStorage => (isPhone() ? phoneStorage : browserStorage);

/**
 * An iPhone keeps the keystore when the app is deleted: who installs it again would find the former
 * user signed in. A file goes with the app, so its absence gives the new installation away.
 */
async function isNewlyInstalled(): Promise<boolean> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const mark = { path: 'installed', directory: Directory.Library };
  return Filesystem.stat(mark).then(
    () => false,
    () =>
      Filesystem.writeFile({ ...mark, data: '' }).then(
        () => true,
        () => false,
      ),
  );
}
