import { only, type SchoolContext } from './feature.ts';
import { dateOf } from './records/days.ts';
import { daysFromNow, dayText } from './records/samples.ts';

/** Reads a day in all formats that the app sends: "05/03/2024" (5 March), "Tue Mar 05 2024", "2024-03-05". */
export function parseDay(text = ''): string | undefined {
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  const date = dateOf(day ? `${year}-${month}-${day}` : text);
  if (!isNaN(date.getTime())) return dayText(date);
  return /^\w{3} \w{3} \d\d \d{4}$/.test(text) ? dayText(new Date(text)) : undefined;
}

const DAYS_OF_YEAR = 365;

/** Reads a range of days from a request. If a `year` is given, a range of 365 days means this year. */
export function rangeIn(
  c: SchoolContext,
  year?: { start_date: string; end_date: string },
): { isIn: (day: string) => boolean } | undefined {
  const { date_range, start_date, end_date } = c.req.query();
  const days = Number(date_range);
  const [first, last] =
    days === DAYS_OF_YEAR && year
      ? [year.start_date, year.end_date]
      : days
        ? [dayText(daysFromNow(-days)), dayText(new Date())]
        : [parseDay(start_date), parseDay(end_date)];
  return first && last ? { isIn: (day) => first <= day && day <= last } : undefined;
}

/** Adds up the values by day and series, newest first: `{ "2026-10-05": { Cash: 240 } }`. Without entries, servers send `[]`. */
export function graphOf(entries: { day: string; series: string; value: number }[]) {
  const graph: Record<string, Record<string, number>> = {};
  for (const { day, series, value } of entries.toSorted((a, b) => b.day.localeCompare(a.day))) {
    graph[day] ??= {};
    graph[day][series] = (graph[day][series] ?? 0) + value;
  }
  return entries.length ? graph : [];
}

export const pagination = (rows: unknown[], per_page: number) => ({
  total_records: rows.length,
  total_pages: Math.ceil(rows.length / per_page),
  per_page,
});

export const UNREADABLE = { error: 'The dates could not be read.' };

/** Allows a route only to the head of the school. */
export const head = only(({ rights }) => rights.includes('administrator'));
