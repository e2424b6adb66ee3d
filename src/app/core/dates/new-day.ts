import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';
import { pageVisibility } from '../loading/reentry';
import { today } from './today';

/**
 * For a page that depends on the current day: `onNewDay(() => this.loadPage())`. Runs after midnight if the
 * page is visible, otherwise when the user returns to it.
 */
export function onNewDay(load: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const isVisible = pageVisibility();
  let loadedOn = today();
  merge(toObservable(today), fromEvent(page, 'ionViewWillEnter'))
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      // A page below another page or tab waits until the user returns to it.
      if (loadedOn === today() || !isVisible()) return;
      loadedOn = today();
      load();
    });
}
