/*
 * Pins down `amountIn` by examples: "1,2345" is NaN, because its comma precedes neither one or two
 * decimals nor groups of thousands.
 */
import { amountIn } from './amounts';

it.each<[written: string | number | null | undefined, worth: number]>([
  ['750', 750],
  ['٧٥٠٫٥', 750.5],
  ['١٬٥٠٠', 1500],
  [' 10,50 ', 10.5],
  ['1,500', 1500],
  ['0,125', 0.125],
  ['1,820.50', 1820.5],
  ['1,00,000.00', 100_000],
  ['1,2345', NaN],
  ['ten', NaN],
  ['0.00', 0],
  ['', 0],
  [null, 0],
  [undefined, 0],
])('reads %j as %d', (written, worth) => {
  expect(amountIn(written)).toBe(worth);
});
