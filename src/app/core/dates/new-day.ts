import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** Phones keep an app open for days: `onNewDay(() => this.loadPage())` lets who comes back to a page find today. */
export function onNewDay(reload: () => void): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let day = today();
  merge(fromEvent(document, 'visibilitychange'), fromEvent(page, 'ionViewWillEnter'))
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      // What lies below another page or tab waits until that one is left.
      if (document.hidden || page.closest('.ion-page-hidden') || day === today()) return;
      day = today();
      reload();
    });
}

const today = () => new Date().toDateString();
