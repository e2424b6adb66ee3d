import { dayText, isDate } from '../core/dates/dates';
import { today } from '../core/dates/today';
import { withLatinDigits } from '../core/texts/digits';

const DAY_FIRST = /^(\d{2})-(\d{2})-(\d{4})$/;

/** A date from elsewhere, fit for a request: without native digits and marks of direction. */
export const normalizeDate = (date: string | null | undefined): string =>
  withLatinDigits(date ?? '')
    .replace(/[\u200f\u061c]/g, '')
    .trim();

/** A day from elsewhere as YYYY-MM-DD; today for what is none. The report pages know it as `getValidDateForIon`. */
export function getValidDateForPicker(date: string | null | undefined): string {
  const text = withLatinDigits(date ?? '').trim();
  if (/^\d{4}-\d{2}-\d{2}$/.test(text)) return text;
  return DAY_FIRST.test(text) ? text.replace(DAY_FIRST, '$3-$2-$1') : dayText(today());
}

/**
 * The day here that a date from another page or a server means. It may be a moment in UTC, and in
 * "03-05-2024" the day comes first, which the date library would read as 5 March.
 */
export function localDay(date: string | null | undefined): string {
  const text = normalizeDate(date);
  return DAY_FIRST.test(text) || !isDate(text) ? getValidDateForPicker(text) : dayText(text);
}

/** The server has no lessons or register for a day, and says so: all but 401 and 403 that lies with the request. */
export const isDayRefused = (status = 0): boolean =>
  status >= 400 && status < 500 && status !== 401 && status !== 403;
