import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, skip } from 'rxjs';
import { onReturn } from '../platform/outside';

/**
 * Loads a page anew for who comes back to it from another page or tab: `onReentry(() =>
 * this.fees.reload())`, where its fields are made. `onReturn` tells of who comes back to the app,
 * `onNewDay` of midnight.
 */
export function onReentry(load: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  fromEvent(page, 'ionViewWillEnter').pipe(skip(1), takeUntilDestroyed()).subscribe(load);
}

/**
 * The same for a page that tells what is on now, such as the lesson of this hour: also for who takes the
 * phone out again after ten minutes or more.
 */
export function keepCurrent(load: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let loadedAt = Date.now();
  const renew = () => {
    loadedAt = Date.now();
    load();
  };
  onReentry(renew);
  onReturn(() => {
    const isShown = !page.closest('.ion-page-hidden');
    if (isShown && Date.now() - loadedAt > 10 * 60_000) renew();
  });
}
