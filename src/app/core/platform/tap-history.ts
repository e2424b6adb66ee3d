import { inject, Service } from '@angular/core';
import { SyncStore } from '../store/sync-store';
import { isAndroid } from './platform';

/** Android can repeat the tap that has started the app after many other taps. */
const MAX_IDS = 50;

/**
 * Remembers which notifications the user has tapped. When Android restores the app from the recent
 * apps, it repeats the tap that once started the app, although the user has not tapped again.
 */
@Service()
export class TapHistory {
  private readonly syncStore = inject(SyncStore);

  /** False if this notification was tapped before. */
  isNew(id?: string): boolean {
    // On iPhones, each tap arrives only once, and two pushes can have the same id.
    if (!isAndroid() || id === undefined) return true;
    const ids = JSON.parse(this.syncStore.getItem('tapped_notifications') ?? '[]') as string[];
    const others = ids.filter((tappedId) => tappedId !== id);
    const latest = [id, ...others].slice(0, MAX_IDS);
    this.syncStore.setItem('tapped_notifications', JSON.stringify(latest));
    return others.length === ids.length;
  }
}
