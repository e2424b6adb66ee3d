import { Service } from '@angular/core';
import { keyValueStorage } from '../platform/key-value-storage';

/**
 * What survives a restart: the signed-in state and the school's settings. On a phone it lies
 * encrypted in the keystore. All values are held in memory, where a change takes effect at once;
 * the phone gets the changes in the order in which they were made.
 */
@Service()
export class PersistentStore {
  private readonly storage = keyValueStorage();
  /** Values as JSON, so that nobody changes a stored record by accident. */
  private readonly texts = new Map<string, string>();
  private lastWrite: Promise<unknown> = Promise.resolve();
  private loaded = false;

  readonly ready: Promise<void> = this.storage
    .load()
    .then((entries) => entries.forEach(([key, text]) => this.texts.set(key, text)))
    .catch((error: unknown) => console.error('The store could not be read:', error));

  constructor() {
    void this.ready.then(() => (this.loaded = true));
  }

  get isReady(): boolean {
    return this.loaded;
  }

  async get<Value>(key: string): Promise<Value | undefined> {
    await this.ready;
    return this.now(key);
  }

  /** The value without waiting: for code that runs once the store is ready. */
  now<Value>(key: string): Value | undefined {
    const text = this.texts.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Value);
  }

  keys(): string[] {
    return [...this.texts.keys()];
  }

  /** Resolves once the phone has it. An absent value removes the key. */
  async set(key: string, value: unknown): Promise<void> {
    if (value === undefined) return this.remove(key);
    const text = JSON.stringify(value);
    if (!this.loaded) await this.ready;
    this.texts.set(key, text);
    return this.write(() => this.storage.set(key, text));
  }

  async remove(key: string): Promise<void> {
    if (!this.loaded) await this.ready;
    if (this.texts.delete(key)) return this.write(() => this.storage.remove(key));
  }

  /** Empties the store but for the keys named. */
  async clear(keep: string[] = []): Promise<void> {
    if (!this.loaded) await this.ready;
    await Promise.all(
      this.keys()
        .filter((key) => !keep.includes(key))
        .map((key) => this.remove(key)),
    );
  }

  private write(change: () => Promise<unknown>): Promise<void> {
    const write = this.lastWrite.then(change).then(
      () => undefined,
      (error: unknown) => console.error('The store could not be written:', error),
    );
    this.lastWrite = write;
    return write;
  }
}
