import { WritableSignal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { pairwise } from 'rxjs';
import { dayText } from './dates';
import { today } from './today';

/**
 * For a page with a day that the user can choose: `followToday(this.day, () => !this.changed())`. If the page
 * shows today, it shows the new day after midnight, or when the user returns to the app the next day.
 * If the user can't choose the day, use `onNewDay`.
 */
export function followToday(
  day: WritableSignal<string>,
  mayChangeDay: () => boolean = () => true,
): void {
  toObservable(today)
    .pipe(pairwise(), takeUntilDestroyed())
    .subscribe(([before, now]) => {
      if (day() === dayText(before) && mayChangeDay()) day.set(dayText(now));
    });
}
