import { Dayjs, dayjs, isDate } from './dates';

/**
 * Finds the text that tells when something is due: `dueText(fee.dueDate, dayjs())`. Returns its key and its
 * number of days, for `key | translator: { diffDays }`. Rounds up the days that are left: 30 hours are 2 days.
 */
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
