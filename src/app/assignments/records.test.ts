/*
 * Checks `isOverdue` one minute before and after the due time, and with rules that switch it off.
 */
import { dayjs } from '../core/dates/dates';
import { Assignment, isOverdue } from './records';

// The last three rows are past the due time, so only their rule makes them false.
it.each<[Partial<Assignment>, string, boolean]>([
  [{}, '21:59', false],
  [{}, '22:01', true],
  [{ late_submission: true }, '22:01', false],
  [{ enable_due_date: false }, '22:01', false],
  [{ duedate: null }, '22:01', false],
])('an assignment due at 22:00 with %o is overdue at %s: %s', (rules, time, expected) => {
  const assignment = { id: 1, title: '', enable_due_date: true, duedate: '2026-03-28 22:00:00' };
  expect(isOverdue({ ...assignment, ...rules }, dayjs(`2026-03-28T${time}`))).toBe(expected);
});
