import { dayFirst, daysOf, lastDays, rangeOf } from './ranges';

it('keeps the picked days in every time zone', () => {
  const range = rangeOf('2026-03-05/2026-03-29');
  expect(range).toEqual({ start_date: 'Thu Mar 05 2026', end_date: 'Sun Mar 29 2026' });
  expect(daysOf(range)).toBe('2026-03-05/2026-03-29');
  expect(dayFirst(range.start_date)).toBe('05/03/2026');
});

it('returns the days before a given day', () =>
  expect(lastDays(7, new Date(2026, 2, 31))).toEqual({
    start_date: 'Tue Mar 24 2026',
    end_date: 'Tue Mar 31 2026',
  }));

it('returns an empty text for a missing day, not today', () => {
  expect(daysOf({ start_date: '2026-03-05', end_date: '' })).toBe('');
  expect(dayFirst(undefined)).toBe('');
});
