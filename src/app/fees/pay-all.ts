import { dayjs, isDate } from '../core/dates/dates';
import { Id } from '../core/models/model';
import { PayAllFeeItem } from './models';

/** The kinds of fees that can be paid together, in the order of the page. */
export const FINANCE_TYPES = ['FinanceFee', 'HostelFee', 'TransportFee'];

/** Some fees stay open though nothing is due: they hinder no payment, and take no part in it. */
const isDue = ({ dueAmount }: PayAllFeeItem): boolean => !(dueAmount <= 0);

/** An unticked fee is never wrong, whatever was typed. */
export const isPayable = (fee: PayAllFeeItem): boolean =>
  !fee.selected || ((fee.amountPaying > 0 || !isDue(fee)) && !(fee.amountPaying > fee.dueAmount));

/** What would be paid now, in the order of the page. */
export const selectedFees = (fees: PayAllFeeItem[]): PayAllFeeItem[] =>
  FINANCE_TYPES.flatMap((type) =>
    fees.filter((fee) => fee.financeType === type && fee.selected && isDue(fee) && isPayable(fee)),
  );

export const sumOf = (fees: PayAllFeeItem[]): number =>
  fees.reduce((sum, { amountPaying }) => sum + amountPaying, 0);

/** Whether something that stays open, here or in other classes, is due before what would be paid. */
export function isOutOfOrder(fees: PayAllFeeItem[], dueElsewhere: (string | undefined)[]): boolean {
  const times = (dates: (string | undefined)[]) =>
    dates.filter((date) => isDate(date)).map((date) => dayjs(date).valueOf());
  const left = fees.filter(
    (fee) => !fee.selected && isDue(fee) && FINANCE_TYPES.includes(fee.financeType),
  );
  const dueDates = (list: PayAllFeeItem[]) => list.map(({ dueDate }) => dueDate);
  return (
    Math.min(...times([...dueDates(left), ...dueElsewhere])) <
    Math.max(...times(dueDates(selectedFees(fees))))
  );
}

/** A payment as the server wants it announced. */
export type PaymentData = ReturnType<typeof paymentData>;

export function paymentData(id: Id, batch_id: Id, fees: PayAllFeeItem[], day: Date) {
  // English, whatever the user's language.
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

/** Where the announced payment is made. */
export function payAllAddress(paymentUrl: string, token: string, data: PaymentData): string {
  const { multi_fees_transaction, transaction_extra, app, id, batch_id } = data;
  const json = (value: object) => encodeURIComponent(JSON.stringify(value));
  return (
    `${paymentUrl}&details=${encodeURIComponent(token)}` +
    `&multi_fees_transaction=${json(multi_fees_transaction)}` +
    `&transaction_extra=${json(transaction_extra)}&app=${app}&id=${id}&batch_id=${batch_id}`
  );
}
