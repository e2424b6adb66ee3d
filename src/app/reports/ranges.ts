import { computed } from '@angular/core';
import { dayjs, dayText, isDate } from '../core/dates/dates';
import { today } from '../core/dates/today';
import type { DateQuestion } from '../core/ui/date-question';

/**
 * The first and the last day of figures, in words that the server reads: its own, which it gets back
 * as they came, or "Mon Jan 05 2026". Both are read by the date library as they are meant.
 */
export interface DateRange {
  start_date: string;
  end_date: string;
}

/** With the day first, whatever the user's language: for servers, and where they send a day. */
export const dayFirst = (day?: string): string =>
  isDate(day) ? dayjs(day).format('DD/MM/YYYY') : '';

const inWords = (day: dayjs.Dayjs) => day.toDate().toDateString();

/** The range that the picker answers: "2026-01-05/2026-01-09". */
export function rangeOf(days: string): DateRange {
  const [start_date, end_date] = days.split('/').map((day) => inWords(dayjs(day)));
  return { start_date, end_date };
}

/** The same for the picker; nothing without both days. */
export const daysOf = (range?: Partial<DateRange>): string =>
  isWhole(range) ? `${dayText(range.start_date)}/${dayText(range.end_date)}` : '';

export const lastDays = (days: number, until: Date): DateRange => ({
  start_date: inWords(dayjs(until).subtract(days, 'days')),
  end_date: inWords(dayjs(until)),
});

export const isWhole = (range?: Partial<DateRange>): range is DateRange =>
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
