import { amountIn } from '../core/texts/amounts';
import { Fees } from './models';

/** Returns the key of the message that says why the user can't pay. Undefined if they can. */
export function paymentError(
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

/** Replaces the full amount in the address of the payment page. It is in a query inside the address's query. */
export const withAmount = (paymentUrl: string, amount: number): string =>
  paymentUrl.replace(
    /(%255Bamount%255D%3D)[\d.]+(?=%26)/,
    (_found, name: string) => `${name}${amount}`,
  );
