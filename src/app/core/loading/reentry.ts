import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, filter, fromEvent, merge, skip } from 'rxjs';
import { TopicBus } from '../bus/topic-bus';
import { onReturn } from '../platform/outside';

/*
 * Call these functions in a field of the page or in its constructor. See also `onReturn`, which runs when
 * the user returns to the app, and `onNewDay`, which runs after midnight.
 */

/**
 * Runs each time the user returns to the page from another page or tab: `onReentry(() => this.fees.reload())`.
 * If they have left a form before the server's reply, it runs again after the reply, because the server may have
 * stored the input only after the first reload. If `load` also resets a choice of the user, such as the year, switch
 * this off: `{ lateReplies: false }`.
 */
export function onReentry(load: () => void, { lateReplies = true } = {}): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const returns = fromEvent(page, 'ionViewWillEnter').pipe(skip(1));
  const replies = inject(TopicBus).on('reply:late').pipe(filter(pageVisibility()));
  merge(returns, lateReplies ? replies : EMPTY)
    .pipe(takeUntilDestroyed())
    .subscribe(load);
}

/**
 * Like `onReentry`, for a page with current data, such as the lesson that is on now. It also runs when
 * the user returns to the app after ten minutes or more.
 */
export function keepCurrent(load: () => void): void {
  const isVisible = pageVisibility();
  let loadedAt = Date.now();
  const renew = () => {
    loadedAt = Date.now();
    load();
  };
  onReentry(renew);
  onReturn(() => {
    if (isVisible() && Date.now() - loadedAt > 10 * 60_000) renew();
  });
}

/** Tells whether the page is visible: `readonly isVisible = pageVisibility()`. Below another page or tab, it isn't. */
export function pageVisibility(): () => boolean {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  return () => !page.closest('.ion-page-hidden');
}
