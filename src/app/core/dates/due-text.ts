import { Dayjs, dayjs, isDate } from './dates';

/** Which text tells when a fee is due, and its number of days: a day that has begun counts as a whole one. */
export function dueText(
  dueDate: string | undefined,
  now: Dayjs,
): { key: string; diffDays: number } | undefined {
  if (!isDate(dueDate)) return undefined;
  const days = dayjs(dueDate).diff(now, 'days');
  if (days > 0) return { key: 'fees_details.due_in', diffDays: days + 1 };
  if (days < 0) return { key: 'fees_details.days_passed', diffDays: -days };
  const hours = dayjs(dueDate).diff(now, 'hours');
  return { key: hours < 0 ? 'events.due_today' : 'events.due_in_1_day', diffDays: 1 };
}
