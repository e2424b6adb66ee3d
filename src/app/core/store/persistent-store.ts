import { Service, signal } from '@angular/core';
import { keyValueStorage } from '../platform/key-value-storage';
import { Stored } from './stored';

/**
 * What survives a restart: the signed-in state and the school's settings. On a phone it lies
 * encrypted in the keystore. All values are held in memory, where a change takes effect at once;
 * changes made together reach the phone together, so a restart never finds half of them.
 * `stored.ts` has all its keys.
 */
@Service()
export class PersistentStore {
  private readonly storage = keyValueStorage();
  /** Values as JSON, so that nobody changes a stored record by accident. */
  private readonly texts = new Map<string, string>();
  private readonly changes = signal(0);

  private endWaiting!: () => void;
  private allowSaving!: () => void;
  /** The first screen waits for it, so what runs on a screen need not. */
  readonly ready = new Promise<void>((resolve) => (this.endWaiting = resolve));
  /** What has not been read would be lost with the first save. */
  private lastSave = new Promise<void>((resolve) => (this.allowSaving = resolve));
  private savePending = false;
  private isLeftUnread = false;

  constructor() {
    void this.read();
  }

  /**
   * Starts with nothing where the phone does not let the store be read. What lies there stays
   * untouched for the next start, until `replaceUnread()`.
   */
  leaveUnread(): void {
    this.isLeftUnread = true;
    this.endWaiting();
  }

  /** Somebody has signed in: from now on his state is kept, in place of what could not be read. */
  replaceUnread(): void {
    this.allowSaving();
  }

  get<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
    const text = this.texts.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Stored[Key]);
  }

  /** The same, for a `computed` that is to follow later changes. */
  watch<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
    this.changes();
    return this.get(key);
  }

  keys(): (keyof Stored)[] {
    return [...this.texts.keys()] as (keyof Stored)[];
  }

  /** An absent value removes the key. */
  set<Key extends keyof Stored>(key: Key, value: Stored[Key] | undefined): void {
    const text = JSON.stringify(value) as string | undefined;
    if (text === this.texts.get(key)) return;
    if (text === undefined) this.texts.delete(key);
    else this.texts.set(key, text);
    // Not at once: while a page is drawn, no signal may change.
    queueMicrotask(() => this.changes.update((count) => count + 1));
    this.save();
  }

  setAll(values: Partial<Stored>): void {
    for (const key of Object.keys(values) as (keyof Stored)[]) this.set(key, values[key]);
  }

  remove(key: keyof Stored): void {
    this.set(key, undefined);
  }

  /** Empties the store but for the keys named. */
  clear(keep: (keyof Stored)[] = []): void {
    for (const key of this.keys()) if (!keep.includes(key)) this.remove(key);
  }

  private async read(): Promise<void> {
    const texts = await insist(() => this.storage.load());
    // Mixed with what the user has done since, it could send a token to another school.
    if (this.isLeftUnread) return;
    for (const [key, text] of Object.entries(texts))
      if (!this.texts.has(key)) this.texts.set(key, text);
    this.allowSaving();
    this.endWaiting();
  }

  private save(): void {
    // What changes before the next save begins goes with it.
    if (this.savePending) return;
    this.savePending = true;
    this.lastSave = this.lastSave.then(async () => {
      this.savePending = false;
      await insist(() => this.storage.save(Object.fromEntries(this.texts)));
    });
  }
}

/** Tries until it works: given up, a busy keystore would sign the user out, or leave a former one signed in. */
async function insist<Result>(action: () => Promise<Result>): Promise<Result> {
  for (let pause = 200; ; pause = Math.min(2 * pause, 5000))
    try {
      return await action();
    } catch (error) {
      console.error('The phone refuses its store:', error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
}
