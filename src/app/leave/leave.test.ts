import { countDays, daysOfRange } from './leave';

it.each<[range: string | undefined, days: string[]]>([
  ['5 March 2024 - 7 March 2024', ['2024-03-05', '2024-03-07']],
  ['05 Sep 2024', ['2024-09-05']],
  // In other formats, the parts would give wrong dates.
  ['2024-03-05 - 2024-03-07', []],
  ['2024-03-05', []],
  ['5 مارس 2024 - 7 مارس 2024', []],
  ['5 March 2024 - tomorrow', []],
  ['5 Marble 2024', []],
  [undefined, []],
])('reads %j as the days %j', (range, days) => {
  expect(daysOfRange(range)).toEqual(days);
});

it.each([
  ['2026-05-10', '2026-05-10', 1],
  ['2026-05-10', '2026-05-08', 3],
  // The clocks change in between.
  ['2026-10-24', '2026-10-26', 3],
  ['2026-03-28', '2026-03-30', 3],
])('counts the days from %s to %s: %i', (from, to, days) => {
  expect(countDays(from, to)).toBe(days);
});
