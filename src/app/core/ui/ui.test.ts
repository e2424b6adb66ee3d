/*
 * Checks two pure functions, for page numbers and initials, without rendering a component.
 */
import { pagesAround } from './pager';
import { initialsOf } from './user-picture';

it.each([
  { page: 1, total: 1, shown: [1] },
  { page: 3, total: 3, shown: [1, 2, 3] },
  { page: 2, total: 10, shown: [1, 2, 3, 4, 5] },
  { page: 5, total: 10, shown: [3, 4, 5, 6, 7] },
  { page: 9, total: 10, shown: [6, 7, 8, 9, 10] },
])('shows the numbers $shown on page $page of $total', ({ page, total, shown }) =>
  expect(pagesAround(page, total)).toEqual(shown),
);

// Middle words are skipped, so "dr. josé maria núñez" gives D and N. Digits are no letters, so
// "12" gives none.
it.each([
  ['Amelia Hart', 'AH'],
  ['  dr. josé maria  núñez ', 'DN'],
  ['Élodie', 'É'],
  ['فاطمة الزهراء', 'ف'],
  ['12', ''],
])('the initials of "%s" are "%s"', (name, initials) => expect(initialsOf(name)).toBe(initials));
