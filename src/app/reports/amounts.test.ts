/*
 * Checks how amounts are formatted and subtracted.
 */
import { difference, withCents } from './amounts';

it.each([
  [1234.5, '1234.50'],
  ['0', '0.00'],
  ['1,500.00', '1,500.00'],
  [undefined, '–'],
])('formats %j with cents as %s', (amount, text) => expect(withCents(amount)).toBe(text));

// In floating point, 0.3 - 0.1 is slightly below 0.2; rounding to 20 cents corrects it.
it.each([
  ['1500', 0, 1500],
  [0.3, 0.1, 0.2],
  ['1,500.00', 3, undefined],
  [undefined, 3, undefined],
])('subtracts: %j minus %j is %j', (income, expense, rest) =>
  expect(difference(income, expense)).toBe(rest),
);
