import { amountIn } from '../core/texts/amounts';
import { Fees } from './models';

/** Why a fee can't be paid now, as the key of a text. */
export function obstacleTo(
  { feeDetails, onlinePaymentDetails }: Fees,
  amount: number,
): string | undefined {
  const due = amountIn(feeDetails.dueAmount);
  if (feeDetails.paid || due <= 0) return 'alert.no_payment_required';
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
