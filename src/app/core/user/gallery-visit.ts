import { inject, Service } from '@angular/core';
import { PersistentStore } from '../store/persistent-store';
import { SyncStore } from '../store/sync-store';

/** When the user last opened the gallery: the server counts for the home screen what is new since. */
@Service()
export class GalleryVisit {
  private readonly store = inject(PersistentStore);
  private readonly flags = inject(SyncStore);

  last(): string | null {
    return JSON.parse(this.flags.getItem(this.key()) ?? 'null') as string | null;
  }

  /** The server reads local time without a zone: "Tue Mar 05 2024 09:07:03 ". */
  remember(): void {
    const now = new Date().toString().replace(/GMT.*/, '');
    this.flags.setItem(this.key(), JSON.stringify(now));
  }

  /** Each profile has a visit of its own, and so has each of a guardian's wards. */
  private key(): `lastAccessedValue_${string}` {
    const userId = this.store.get('userid');
    if (this.store.get('userrole') !== 'guardian') return `lastAccessedValue_${userId}`;
    const [login] = this.store.get('accounts') ?? [];
    return `lastAccessedValue_${login?.userId}_${userId}`;
  }
}
