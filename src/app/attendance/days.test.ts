/*
 * Checks how texts with other digits, direction marks, times or no readable day come out of the
 * date conversions.
 */
import { dayText } from '../core/dates/dates';
import { today } from '../core/dates/today';
import { getValidDateForPicker, localDay, normalizeDate } from './days';

const now = dayText(today());

// Devanagari digits pass unchanged, unlike Arabic ones.
it.each([
  ['٢٠٢٤-٠٥-٠٣', '2024-05-03'],
  ['\u200f2024-05-03 ', '2024-05-03'],
  ['२०२४-०५-०३', '२०२४-०५-०३'],
  [undefined, ''],
])('normalizes %j to %j', (date, sent) => expect(normalizeDate(date)).toBe(sent));

// `2024/05/03` gives two results: the picker falls back to today, while `localDay` can read it.
it.each([
  ['2024-05-03', '2024-05-03', '2024-05-03'],
  ['٠٣-٠٥-٢٠٢٤', '2024-05-03', '2024-05-03'],
  ['2024/05/03', now, '2024-05-03'],
  // Shortly after midnight. In UTC, this may still be the day before.
  [new Date(2024, 4, 3, 0, 30).toISOString(), now, '2024-05-03'],
  ['soon', now, now],
  ['', now, now],
])('converts %j to %s for the picker, and to the local day %s', (date, picked, local) => {
  expect(getValidDateForPicker(date)).toBe(picked);
  expect(localDay(date)).toBe(local);
});
