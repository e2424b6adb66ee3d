import { Service } from '@angular/core';
import { keyValueStorage } from '../platform/key-value-storage';

/**
 * What survives a restart: the signed-in state and the school's settings. On a phone it lies
 * encrypted in the keystore. All values are held in memory, where a change takes effect at once;
 * changes made together reach the phone together, so a restart never finds half of them.
 */
@Service()
export class PersistentStore {
  private readonly storage = keyValueStorage();
  /** Values as JSON, so that nobody changes a stored record by accident. */
  private readonly texts = new Map<string, string>();

  /** The first screen waits for it, so what runs on a screen need not. */
  readonly ready: Promise<void> = this.storage
    .load()
    // A keystore that is busy answers a moment later; given up, the user would be signed out.
    .catch(async () => {
      await new Promise((resolve) => setTimeout(resolve, 200));
      return this.storage.load();
    })
    .then((texts) => {
      for (const [key, text] of Object.entries(texts))
        if (!this.texts.has(key)) this.texts.set(key, text);
    })
    .catch((error: unknown) => console.error('The store could not be read:', error));
  private lastSave: Promise<unknown> = this.ready;
  private savePending = false;

  get<Value>(key: string): Value | undefined {
    const text = this.texts.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Value);
  }

  keys(): string[] {
    return [...this.texts.keys()];
  }

  /** An absent value removes the key. */
  set(key: string, value: unknown): void {
    const text = JSON.stringify(value) as string | undefined;
    if (text === this.texts.get(key)) return;
    if (text === undefined) this.texts.delete(key);
    else this.texts.set(key, text);
    this.save();
  }

  remove(key: string): void {
    this.set(key, undefined);
  }

  /** Empties the store but for the keys named. */
  clear(keep: string[] = []): void {
    for (const key of this.keys()) if (!keep.includes(key)) this.remove(key);
  }

  private save(): void {
    // What changes before the next save begins goes with it.
    if (this.savePending) return;
    this.savePending = true;
    this.lastSave = this.lastSave
      .then(() => {
        this.savePending = false;
        return this.storage.save(Object.fromEntries(this.texts));
      })
      .catch((error: unknown) => console.error('The store could not be written:', error));
  }
}
