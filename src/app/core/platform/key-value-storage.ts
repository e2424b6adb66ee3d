import { isIos, isPhone } from './platform';

/**
 * Stores texts in the phone's encrypted keystore, or in the browser's storage. Pages use
 * `PersistentStore`, which needs this.
 */
export interface KeyValueStorage {
  load(): Promise<Record<string, string>>;
  /** Replaces all stored texts. */
  save(texts: Record<string, string>): Promise<unknown>;
}

const PREFIX = 'store.';

const browserStorage: KeyValueStorage = {
  load: () => Promise.resolve(readBrowser()),
  save: (texts) => {
    const oldTexts = readBrowser();
    try {
      writeBrowser(texts);
    } catch (error) {
      // The storage is full. Restore the old texts, which fit.
      writeBrowser(oldTexts);
      throw error;
    }
    return Promise.resolve();
  },
};

const browserKeys = () => Object.keys(localStorage).filter((key) => key.startsWith(PREFIX));

const readBrowser = () =>
  Object.fromEntries(
    browserKeys().map((key) => [key.slice(PREFIX.length), localStorage.getItem(key)!]),
  );

function writeBrowser(texts: Record<string, string>): void {
  browserKeys().forEach((key) => localStorage.removeItem(key));
  for (const [key, text] of Object.entries(texts)) localStorage.setItem(PREFIX + key, text);
}

/** All texts are in one item, because Android creates a key for each item. This is slow on a cheap phone. */
const ITEM = 'store';
// Return the module, not the plug-in. A promise takes the plug-in for another promise, and never resolves.
const plugin = () => import('@aparajita/capacitor-secure-storage');

/** The result of the first check. The check creates a file, so a second one would always return false. */
let newlyInstalled: Promise<boolean> | undefined;

const phoneStorage: KeyValueStorage = {
  async load() {
    const { SecureStorage: keystore } = await plugin();
    if (isIos() && (await (newlyInstalled ??= isNewlyInstalled()))) await keystore.removeItem(ITEM);
    return JSON.parse((await keystore.getItem(ITEM)) ?? '{}') as Record<string, string>;
  },
  async save(texts) {
    const { KeychainAccess, SecureStorage: keystore } = await plugin();
    // By default, the keystore of a locked iPhone looks empty. If the app started then, its next save
    // would sign the user out.
    await keystore.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlock);
    await keystore.setItem(ITEM, JSON.stringify(texts));
  },
};

export const keyValueStorage = (): KeyValueStorage => (isPhone() ? phoneStorage : browserStorage);

/**
 * If the user deletes the app, an iPhone keeps the keystore. After a new installation, the former user would
 * still be signed in. Files are deleted with the app, so a missing file shows that the installation is new.
 */
async function isNewlyInstalled(): Promise<boolean> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const marker = { path: 'installed', directory: Directory.Library };
  return Filesystem.stat(marker).then(
    () => false,
    () =>
      Filesystem.writeFile({ ...marker, data: '' }).then(
        () => true,
        () => false,
      ),
  );
}
