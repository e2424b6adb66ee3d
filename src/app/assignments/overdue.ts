import { computed, Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map } from 'rxjs';
import { dayjs } from '../core/dates/dates';
import { Assignment, isOverdue } from './records';

/** `isOverdue` as a signal, because the due time can pass while the page is open. */
export function overdue(assignment: Signal<Assignment | undefined>): Signal<boolean> {
  const now = toSignal(interval(10_000).pipe(map(() => dayjs())), { initialValue: dayjs() });
  return computed(() => !!assignment() && isOverdue(assignment()!, now()));
}
