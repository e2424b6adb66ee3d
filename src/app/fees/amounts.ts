import { withLatinDigits } from '../core/texts/digits';

/** Amounts come as numbers or as texts ("1,820.50"): show them as they are, compare them by `amountIn`. */
export type Amount = number | string;

/**
 * What an amount is worth, whether a server wrote it or somebody typed it: NaN where that can't be read,
 * which is neither zero nor ever sent. Nothing at all counts as 0.
 */
export const amountIn = (amount?: Amount | null): number =>
  Number(
    withLatinDigits(String(amount ?? ''))
      .replace(/٫/g, '.')
      .replace(/٬/g, ',')
      // Commas part thousands; in India, also the thousands of thousands: "1,00,000".
      .replace(/,(?=(\d\d,)*\d{3}(?!\d))/g, '')
      .replace(/,(?=\d{1,2}$)/, '.'),
  );
