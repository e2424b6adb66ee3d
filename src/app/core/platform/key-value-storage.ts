import { isIos, isPhone } from './platform';

/** Texts by key that survive a restart: in the phone's keystore, or the browser's storage. */
export interface KeyValueStorage {
  load(): Promise<Record<string, string>>;
  /** Keeps these and no others. */
  save(texts: Record<string, string>): Promise<unknown>;
}

const PREFIX = 'store.';

const browserStorage: KeyValueStorage = {
  load: () => Promise.resolve(readBrowser()),
  save: (texts) => {
    const former = readBrowser();
    try {
      writeBrowser(texts);
    } catch (error) {
      // It is full. What lay there fits.
      writeBrowser(former);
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

/** One item for all: Android makes a key of its own for each, which takes a cheap phone a while. */
const ITEM = 'store';
// Hand the module on, never the plug-in: a promise takes a plug-in for another promise and waits forever.
const plugin = () => import('@aparajita/capacitor-secure-storage');

/** Asked once: a keystore that refuses is read again, and by then the mark of the installation is there. */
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
