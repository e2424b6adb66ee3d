import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';
import { today } from './today';

/** Loads a page anew for who looks at it on another day: `onNewDay(() => this.loadPage())`. */
export function onNewDay(load: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let loadedOn = today();
  merge(toObservable(today), fromEvent(page, 'ionViewWillEnter'))
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      // What lies below another page or tab waits until it is entered.
      if (loadedOn === today() || page.closest('.ion-page-hidden')) return;
      loadedOn = today();
      load();
    });
}
