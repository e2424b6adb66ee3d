import { withLatinDigits } from '../core/texts/digits';
import { Fees } from './models';

/** The amount that was typed; what is none counts as 0. "10,50" is ten and a half, "1,500" may be either. */
export function amountIn(text: string): number {
  const amount = Number(
    withLatinDigits(text)
      .replace('٫', '.')
      .replace(/,(?=\d{1,2}$)/, '.'),
  );
  return amount > 0 ? amount : 0;
}

/** Why a fee can't be paid now, as the key of a text. */
export function obstacleTo(
  { feeDetails, onlinePaymentDetails }: Fees,
  amount: number,
): string | undefined {
  const due = Number(feeDetails.dueAmount);
  if (feeDetails.paid || !(due > 0)) return 'alert.no_payment_required';
  if (!onlinePaymentDetails?.paymentEnabled) return 'alert.not_available';
  if (!onlinePaymentDetails.partialPaymentEnabled) return undefined;
  if (amount > due) return 'errors.payment_amount_limit';
  return amount > 0 ? undefined : 'errors.empty_input';
}

/** The payment page's address holds the whole amount, in a query inside its query. */
export const withAmount = (paymentUrl: string, amount: number): string =>
  paymentUrl.replace(
    /(%255Bamount%255D%3D)[\d.]+(?=%26)/,
    (_found, name: string) => `${name}${amount}`,
  );
