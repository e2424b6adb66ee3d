import { Component, DestroyRef, effect, ElementRef, inject, input, signal } from '@angular/core';

/** The number of rows that a slow phone can render without a visible delay. */
export const ROWS_PER_STEP = 30;

/**
 * For a long list that arrives in one reply. The page shows the first rows, and more as the user scrolls:
 *
 *     @for (student of all.slice(0, more.count()); track student.id) { … }
 *     <more-rows #more [of]="all" />
 */
@Component({
  selector: 'more-rows',
  template: '',
  styles: ':host { display: block; min-height: 1px; }',
})
export class MoreRows {
  readonly of = input.required<readonly unknown[]>();
  readonly count = signal(ROWS_PER_STEP);

  constructor() {
    onReachingEnd(
      () => [this.of(), this.count()],
      () => this.count() < this.of().length && this.count.update((count) => count + ROWS_PER_STEP),
    );
  }
}

/**
 * For an element at the end of a list. Calls `onReached` when the user scrolls near it, and again after each
 * change of the rows if the element is still visible. Call `onReachingEnd` in the element's constructor.
 */
export function onReachingEnd(rows: () => unknown, onReached: () => void): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const observer = new IntersectionObserver(
    (changes) => {
      if (changes.at(-1)?.isIntersecting) onReached();
    },
    { scrollMargin: '50%' },
  );
  effect(() => {
    rows();
    observer.disconnect();
    observer.observe(element);
  });
  inject(DestroyRef).onDestroy(() => observer.disconnect());
}
