import { inject, Service } from '@angular/core';
import { PersistentStore } from '../store/persistent-store';
import { SyncStore } from '../store/sync-store';

/** Remembers when the user last opened the gallery. Home sends it, and the server counts what is new since then. */
@Service()
export class GalleryVisit {
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);

  last(): string | null {
    return JSON.parse(this.syncStore.getItem(this.key()) ?? 'null') as string | null;
  }

  /** The server expects the local time without a time zone: "Tue Mar 05 2024 09:07:03 ". */
  remember(): void {
    const now = new Date().toString().replace(/GMT.*/, '');
    this.syncStore.setItem(this.key(), JSON.stringify(now));
  }

  /** Each account has its own key, and so does each child of a guardian. */
  private key(): `lastAccessedValue_${string}` {
    const userId = this.store.get('userid');
    if (this.store.get('userrole') !== 'guardian') return `lastAccessedValue_${userId}`;
    const [login] = this.store.get('accounts') ?? [];
    return `lastAccessedValue_${login?.userId}_${userId}`;
  }
}
