import { withLatinDigits } from './digits';

/** Servers send amounts as numbers or as texts ("1,820.50"). Show them unchanged; compare them by `amountIn`. */
export type Amount = number | string;

/**
 * Reads a number that the user typed or that a server sent: "1,000", "10,5", "٧٫٥". An empty text is 0.
 * Returns NaN for a text that is no number.
 */
export const amountIn = (amount?: Amount | null): number =>
  Number(
    withLatinDigits(String(amount ?? '').trim())
      .replace(/٫/g, '.')
      .replace(/٬/g, ',')
      // "0,125" has a decimal comma, because no thousands start with 0.
      .replace(/^0,/, '0.')
      // Remove the commas between thousands. India writes 100,000 as "1,00,000".
      .replace(/,(?=(\d\d,)*\d{3}(?!\d))/g, '')
      .replace(/,(?=\d{1,2}$)/, '.'),
  );
