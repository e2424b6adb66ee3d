import { dayjs, isDate } from '../core/dates/dates';
import { Id } from '../core/models/model';
import { PayAllFeeItem } from './models';

/** The types of fees that users can pay together, in the order of the page. */
export const FINANCE_TYPES = ['FinanceFee', 'HostelFee', 'TransportFee'];

/** The server also lists fees of which nothing is due. They don't block a payment, and are not part of it. */
const isDue = ({ dueAmount }: PayAllFeeItem): boolean => !(dueAmount <= 0);

/** Always true for a fee that is not selected, whatever amount the user has typed. */
export const isPayable = (fee: PayAllFeeItem): boolean =>
  !fee.selected || ((fee.amountPaying > 0 || !isDue(fee)) && !(fee.amountPaying > fee.dueAmount));

/** The fees that the user is going to pay, in the order of the page. */
export const selectedFees = (fees: PayAllFeeItem[]): PayAllFeeItem[] =>
  FINANCE_TYPES.flatMap((type) =>
    fees.filter((fee) => fee.financeType === type && fee.selected && isDue(fee) && isPayable(fee)),
  );

export const sumOf = (fees: PayAllFeeItem[]): number =>
  fees.reduce((sum, { amountPaying }) => sum + amountPaying, 0);

/** True if a fee that is not selected, or a fee of another class, is due before a selected one. */
export function isOutOfOrder(
  fees: PayAllFeeItem[],
  otherDueDates: (string | undefined)[],
): boolean {
  const times = (dates: (string | undefined)[]) =>
    dates.filter((date) => isDate(date)).map((date) => dayjs(date).valueOf());
  const unselected = fees.filter(
    (fee) => !fee.selected && isDue(fee) && FINANCE_TYPES.includes(fee.financeType),
  );
  const dueDates = (list: PayAllFeeItem[]) => list.map(({ dueDate }) => dueDate);
  return (
    Math.min(...times([...dueDates(unselected), ...otherDueDates])) <
    Math.max(...times(dueDates(selectedFees(fees))))
  );
}

/** The data that registers a payment on the server. */
export type PaymentData = ReturnType<typeof paymentData>;

export function paymentData(id: Id, batch_id: Id, fees: PayAllFeeItem[], day: Date) {
  // Always in English, whatever the user's language: "Tue Mar 05 2024".
  const transaction_date = day.toDateString();
  const amount = sumOf(fees);
  const transactions = fees.map((fee, index) => [
    index + 1,
    {
      amount: fee.amountPaying,
      transaction_date,
      finance_id: fee.financeId,
      finance_type: fee.financeType,
      payee_type: fee.payeeType,
      payee_id: id,
      category_id: fee.categoryId,
      title: fee.title,
      payment_mode: '',
      reference_no: '',
    },
  ]);
  return {
    id,
    batch_id,
    transactions: Object.fromEntries(transactions) as Record<string, object>,
    multi_fees_transaction: { id, amount, batch_id, transaction_date },
    transaction_extra: { total_amount: amount },
    app: 'mobile',
  };
}

/** The address of the payment page for a registered payment. */
export function payAllAddress(paymentUrl: string, token: string, data: PaymentData): string {
  const { multi_fees_transaction, transaction_extra, app, id, batch_id } = data;
  const json = (value: object) => encodeURIComponent(JSON.stringify(value));
  return (
    `${paymentUrl}&details=${encodeURIComponent(token)}` +
    `&multi_fees_transaction=${json(multi_fees_transaction)}` +
    `&transaction_extra=${json(transaction_extra)}&app=${app}&id=${id}&batch_id=${batch_id}`
  );
}
