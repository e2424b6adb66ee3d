import { inject, Service } from '@angular/core';
import { PersistentStore } from './persistent-store';

const SECRETS = ['accesstoken', 'vobly_token', 'vobly_refresh_token'];

/**
 * Texts that can be read without waiting. Interface flags lie in the web storage; tokens are held
 * in memory alone, filled from the persistent store when the app starts.
 */
@Service()
export class SyncStore {
  private readonly secrets = new Map<string, string | null>();

  /** Resolves once the tokens can be read: no request goes out before. */
  readonly ready = this.fill(inject(PersistentStore));

  getItem(key: string): string | null {
    return SECRETS.includes(key) ? (this.secrets.get(key) ?? null) : localStorage.getItem(key);
  }

  setItem(key: string, text: string): void {
    if (SECRETS.includes(key)) this.secrets.set(key, text);
    else localStorage.setItem(key, text);
  }

  removeItem(key: string): void {
    if (SECRETS.includes(key)) this.secrets.set(key, null);
    else localStorage.removeItem(key);
  }

  private async fill(store: PersistentStore): Promise<void> {
    for (const key of SECRETS) {
      const value = await store.get(key);
      // What was set or removed meanwhile is newer.
      if (value !== undefined && !this.secrets.has(key))
        this.secrets.set(key, JSON.stringify(value));
    }
  }
}
