import { Service, signal } from '@angular/core';
import { keyValueStorage } from '../platform/key-value-storage';
import { Stored } from './stored';

/**
 * Keeps data on the phone, such as the signed-in account and the school's settings. The phone encrypts it.
 * `stored.ts` lists all keys:
 *
 *     this.store.set('username', 'Ada');
 *     this.store.get('username');
 *
 * `get` and `set` work at once, because all values are also in memory. Changes that are made together are
 * saved together, so a restart never finds half of them.
 */
@Service()
export class PersistentStore {
  private readonly storage = keyValueStorage();
  /** The values as JSON, so that `get` returns copies. Nobody can change a stored record by accident. */
  private readonly texts = new Map<string, string>();
  private readonly changes = signal(0);

  private setReady!: () => void;
  private allowSaving!: () => void;
  /** Resolves when the values are loaded. The app waits for this before it opens a page, so pages don't have to. */
  readonly ready = new Promise<void>((resolve) => (this.setReady = resolve));
  /** The latest save. The first save waits until the values are loaded, because it would overwrite them. */
  private lastSave = new Promise<void>((resolve) => (this.allowSaving = resolve));
  private savePending = false;
  private isLeftUnread = false;

  constructor() {
    void this.read();
  }

  /**
   * Starts with an empty store, because the phone can't read its storage. The stored values stay there for
   * the next start, until `replaceUnread()` is called.
   */
  leaveUnread(): void {
    this.isLeftUnread = true;
    this.setReady();
  }

  /** Call it after a sign-in. If the stored values couldn't be read, the new ones replace them from now on. */
  replaceUnread(): void {
    this.allowSaving();
  }

  get<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
    const text = this.texts.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Stored[Key]);
  }

  /** Like `get`, for a `computed` or a template: it updates when the store changes. */
  watch<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
    this.changes();
    return this.get(key);
  }

  keys(): (keyof Stored)[] {
    return [...this.texts.keys()] as (keyof Stored)[];
  }

  /** `undefined` removes the key. */
  set<Key extends keyof Stored>(key: Key, value: Stored[Key] | undefined): void {
    const text = JSON.stringify(value) as string | undefined;
    if (text === this.texts.get(key)) return;
    if (text === undefined) this.texts.delete(key);
    else this.texts.set(key, text);
    // Later, because no signal may change while Angular renders a page.
    queueMicrotask(() => this.changes.update((count) => count + 1));
    this.save();
  }

  setAll(values: Partial<Stored>): void {
    for (const key of Object.keys(values) as (keyof Stored)[]) this.set(key, values[key]);
  }

  remove(key: keyof Stored): void {
    this.set(key, undefined);
  }

  /** Removes all keys except those in `keep`. */
  clear(keep: (keyof Stored)[] = []): void {
    for (const key of this.keys()) if (!keep.includes(key)) this.remove(key);
  }

  private async read(): Promise<void> {
    const texts = await retryUntilDone(() => this.storage.load());
    // The user has continued without the old values. Adding them now could send a token to the wrong school.
    if (this.isLeftUnread) return;
    for (const [key, text] of Object.entries(texts))
      if (!this.texts.has(key)) this.texts.set(key, text);
    this.allowSaving();
    this.setReady();
  }

  private save(): void {
    // The next save has not started yet. It will include this change.
    if (this.savePending) return;
    this.savePending = true;
    this.lastSave = this.lastSave.then(async () => {
      this.savePending = false;
      await retryUntilDone(() => this.storage.save(Object.fromEntries(this.texts)));
    });
  }
}

/** Never gives up, because a failure would sign the user out, or keep the previous user signed in. */
async function retryUntilDone<Result>(action: () => Promise<Result>): Promise<Result> {
  for (let pause = 200; ; pause = Math.min(2 * pause, 5000))
    try {
      return await action();
    } catch (error) {
      console.error('The phone refuses its store:', error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
}
