import { dayText, isDate } from '../core/dates/dates';
import { today } from '../core/dates/today';
import { withLatinDigits } from '../core/texts/digits';

const DAY_FIRST = /^(\d{2})-(\d{2})-(\d{4})$/;

/** Prepares a date for a request: with ASCII digits, and without direction marks. */
export const normalizeDate = (date: string | null | undefined): string =>
  withLatinDigits(date ?? '')
    .replace(/[\u200f\u061c]/g, '')
    .trim();

/** Converts YYYY-MM-DD or DD-MM-YYYY to YYYY-MM-DD. Returns today for all other texts. */
export function getValidDateForPicker(date: string | null | undefined): string {
  const text = withLatinDigits(date ?? '').trim();
  if (/^\d{4}-\d{2}-\d{2}$/.test(text)) return text;
  return DAY_FIRST.test(text) ? text.replace(DAY_FIRST, '$3-$2-$1') : dayText(today());
}

/**
 * Returns the local day of a date from another page or from the server. The date may contain a time in
 * UTC. "03-05-2024" is 3 May, but the date library would read it as 5 March.
 */
export function localDay(date: string | null | undefined): string {
  const text = normalizeDate(date);
  return DAY_FIRST.test(text) || !isDate(text) ? getValidDateForPicker(text) : dayText(text);
}

/** For a day without lessons or a register, the server sends a 4xx status, but not 401 or 403. */
export const isDayRefused = (status = 0): boolean =>
  status >= 400 && status < 500 && status !== 401 && status !== 403;
