import { computed } from '@angular/core';
import { dayjs, dayText, isDate } from '../core/dates/dates';
import { today } from '../core/dates/today';
import type { DateQuestion } from '../core/ui/date-question';

/**
 * The first and the last day of a range, in a format that the server accepts: its own, as in its
 * replies, or "Mon Jan 05 2026". The date library reads both correctly.
 */
export interface DateRange {
  start_date: string;
  end_date: string;
}

/** Formats a day as DD/MM/YYYY in all languages: for requests, and for days from the server. */
export const dayFirst = (day?: string): string =>
  isDate(day) ? dayjs(day).format('DD/MM/YYYY') : '';

const dateText = (day: dayjs.Dayjs) => day.toDate().toDateString();

/** Converts a range from the date picker: "2026-01-05/2026-01-09". */
export function rangeOf(days: string): DateRange {
  const [start_date, end_date] = days.split('/').map((day) => dateText(dayjs(day)));
  return { start_date, end_date };
}

/** Converts a range for the date picker. Returns an empty text if a day is missing. */
export const daysOf = (range?: Partial<DateRange>): string =>
  isComplete(range) ? `${dayText(range.start_date)}/${dayText(range.end_date)}` : '';

export const lastDays = (days: number, lastDay: Date): DateRange => ({
  start_date: dateText(dayjs(lastDay).subtract(days, 'days')),
  end_date: dateText(dayjs(lastDay)),
});

export const isComplete = (range?: Partial<DateRange>): range is DateRange =>
  isDate(range?.start_date) && isDate(range?.end_date);

const question = (title: string) => ({
  title,
  confirm: 'button.apply',
  latest: dayText(today()),
  dir: 'ltr',
});

export const dayQuestion = computed((): DateQuestion =>
  question('analytics_and_reports.date_range.date_picker'),
);
export const rangeQuestion = computed((): DateQuestion => ({
  ...question('analytics_and_reports.date_range.date_range'),
  kind: 'range',
  longest: 365,
}));
