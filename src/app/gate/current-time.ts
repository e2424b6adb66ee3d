import { signal, WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { interval } from 'rxjs';
import { dayjs } from '../core/dates/dates';

const timeNow = () => dayjs().format('HH:mm');

/**
 * The value of a time field: the current time, such as "09:30", until the user chooses another one. It also
 * stops while `isBegun` returns true. Forms at the gate can be open for hours before the user sends them.
 */
export function currentTime(isBegun = () => false): WritableSignal<string> {
  let latest = timeNow();
  const time = signal(latest);
  interval(1000)
    .pipe(takeUntilDestroyed())
    .subscribe(() => {
      if (time() === latest && !isBegun()) time.set((latest = timeNow()));
    });
  return time;
}
