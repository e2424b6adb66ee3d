import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, skip } from 'rxjs';

/**
 * Loads a page anew for who comes back to it from another page or tab: `onReentry(() =>
 * this.fees.reload())`, where its fields are made. `onReturn` tells of who comes back to the app,
 * `onNewDay` of midnight.
 */
export function onReentry(load: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  fromEvent(page, 'ionViewWillEnter').pipe(skip(1), takeUntilDestroyed()).subscribe(load);
}
