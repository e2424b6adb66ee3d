import { Component, DestroyRef, effect, ElementRef, inject, input, signal } from '@angular/core';

/** As many rows as a slow phone draws without a stall. */
export const AT_ONCE = 30;

/**
 * Lets a long list that came in one reply grow as the user scrolls. Below its rows:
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
  readonly count = signal(AT_ONCE);

  constructor() {
    onReachingEnd(
      () => [this.of(), this.count()],
      () => this.count() < this.of().length && this.count.update((count) => count + AT_ONCE),
    );
  }
}

/**
 * Calls `reached` when the user comes near the element, and again after each change of the rows above
 * that leaves it in view. Call it where the element's fields are made.
 */
export function onReachingEnd(rows: () => unknown, reached: () => void): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const observer = new IntersectionObserver(
    (changes) => {
      if (changes.at(-1)?.isIntersecting) reached();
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
