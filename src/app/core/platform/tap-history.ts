import { inject, Service } from '@angular/core';
import { SyncStore } from '../store/sync-store';
import { isAndroid } from './platform';

/** The tap that has started the app may come again after many later ones. */
const LONGEST = 50;

/**
 * Remembers which notifications the user has tapped. When Android restores the app from the recent
 * apps, it delivers the tap that once started the app again, and nobody has tapped anything.
 */
@Service()
export class TapHistory {
  private readonly store = inject(SyncStore);

  /** False if this notification was tapped before. */
  isNew(id?: string): boolean {
    // An iPhone delivers each tap once, and two of its pushes may share an id.
    if (!isAndroid() || id === undefined) return true;
    const ids = JSON.parse(this.store.getItem('tapped_notifications') ?? '[]') as string[];
    const others = ids.filter((one) => one !== id);
    const latest = [id, ...others].slice(0, LONGEST);
    this.store.setItem('tapped_notifications', JSON.stringify(latest));
    return others.length === ids.length;
  }
}
