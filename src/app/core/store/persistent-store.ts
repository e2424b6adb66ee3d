import { Service } from '@angular/core';
import { keyValueStorage } from '../platform/key-value-storage';

/**
 * What survives a restart: the signed-in state and the school's settings. On a phone it lies
 * encrypted in the keystore. Reads come from memory; writes reach the phone in the order in which
 * they were issued.
 */
@Service()
export class PersistentStore {
  private readonly storage = keyValueStorage();
  /** Values as JSON, so that nobody changes a stored record by accident. */
  private readonly texts = new Map<string, string>();
  private lastWrite: Promise<unknown> = Promise.resolve();

  readonly ready = this.storage
    .load()
    .then((entries) => entries.forEach(([key, text]) => this.texts.set(key, text)))
    .catch((error: unknown) => console.error('The store could not be read:', error));

  async get<Value>(key: string): Promise<Value | undefined> {
    await this.ready;
    const text = this.texts.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Value);
  }

  async keys(): Promise<string[]> {
    await this.ready;
    return [...this.texts.keys()];
  }

  /** Resolves once the phone has it. An absent value removes the key. */
  async set(key: string, value: unknown): Promise<void> {
    if (value === undefined) return this.remove(key);
    const text = JSON.stringify(value);
    await this.ready;
    this.texts.set(key, text);
    return this.write(() => this.storage.set(key, text));
  }

  async remove(key: string): Promise<void> {
    await this.ready;
    this.texts.delete(key);
    return this.write(() => this.storage.remove(key));
  }

  /** Empties the store but for the keys named. */
  async clear(keep: string[] = []): Promise<void> {
    for (const key of await this.keys()) if (!keep.includes(key)) void this.remove(key);
    await this.lastWrite;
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
