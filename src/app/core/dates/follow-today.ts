import { WritableSignal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { pairwise } from 'rxjs';
import { dayText } from './dates';
import { today } from './today';

/** A page that shows today goes on to the next day at midnight, or when the phone wakes up the next morning. */
export function followToday(
  day: WritableSignal<string>,
  mayLeave: () => boolean = () => true,
): void {
  toObservable(today)
    .pipe(pairwise(), takeUntilDestroyed())
    .subscribe(([before, now]) => {
      if (day() === dayText(before) && mayLeave()) day.set(dayText(now));
    });
}
