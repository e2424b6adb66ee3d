/*
 * Checks the rules for paying several fees together: how amounts are read, which amounts are
 * payable, when the order of due dates is broken, and what is sent. The fee() helper builds the
 * input through the real PayAllFeeItem constructor, so the cases also depend on how that class
 * rounds. The last test follows fees from the selection through the payment data to the address.
 */
import { PayAllFeeItem, PayAllFees } from './models';
import { isOutOfOrder, isPayable, payAllAddress, paymentData, selectedFees } from './pay-all';

/**
 * A selected finance fee of 1500.00. The record uses the server's keys and passes through the
 * constructor, while choice overrides the finished fields, as an edit on the page does. The spread
 * turns the item into a plain object.
 */
const fee = (
  record: object,
  choice: Partial<PayAllFeeItem> = {},
  precision = 2,
): PayAllFeeItem => ({
  ...new PayAllFeeItem(
    { finance_type: 'FinanceFee', amount_to_pay: '1500.00', ...record },
    precision,
  ),
  selected: true,
  ...choice,
});

// 1.005 becomes 1 because its binary value lies slightly below 1.005. Without a precision, 99.5 is
// rounded to a whole number. Missing and empty amounts count as 0, but a text without a number
// gives NaN.
it.each<[amount: unknown, precision: number | undefined, rounded: number]>([
  ['1234.567', 2, 1234.57],
  [1.005, 2, 1],
  [99.5, undefined, 100],
  [undefined, 2, 0],
  ['', 2, 0],
  ['1,820.50', 2, 1820.5],
  ['on request', 2, NaN],
])('reads the amount %j with %j decimals as %j', (amount_to_pay, precision, rounded) => {
  const { amountPaying, dueAmount, amountToPay } = new PayAllFeeItem({ amount_to_pay }, precision);
  expect([amountPaying, dueAmount, amountToPay]).toEqual([rounded, rounded, amount_to_pay || '0']);
});

// The limit itself and any smaller amount above 0 are payable. A fee that is not selected passes
// even with 2000. If nothing is due, 0 is accepted, but 5 exceeds the limit.
it.each<[choice: Partial<PayAllFeeItem>, payable: boolean]>([
  [{}, true],
  [{ amountPaying: 750 }, true],
  [{ amountPaying: 1500.01 }, false],
  [{ amountPaying: 0 }, false],
  [{ amountPaying: 2000, selected: false }, true],
  [{ amountPaying: NaN }, false],
  [{ amountPaying: 0, dueAmount: 0 }, true],
  [{ amountPaying: 5, dueAmount: 0 }, false],
])('a fee of 1500 with %j is payable: %j', (choice, payable) => {
  expect(isPayable(fee({}, choice))).toBe(payable);
});

it('reads receipts from a list or an object, and puts the newest first', () => {
  const receipts = [{ receipt_number: 'A' }, { receipt_number: 'B' }];
  // The server's receipts can come in either shape, and both must give the same order.
  for (const payment_receipts of [receipts, { 1: receipts[0], 2: receipts[1] }])
    expect(
      new PayAllFees({ payment_receipts }).receipts.map(({ receiptNumber }) => receiptNumber),
    ).toEqual(['B', 'A']);
  expect(new PayAllFees({}).receipts).toEqual([]);
});

describe('if fees must be paid in the order of their due dates', () => {
  // Varies only the due date, the selection and the type, as the check of the order depends on
  // these.
  const due = (due_date: string, selected: boolean, finance_type = 'FinanceFee') =>
    fee({ due_date, finance_type }, { selected });
  // Unselected and due earliest, but with nothing to pay, so it must not block a later fee.
  const zeroFee = fee({ due_date: '1 Feb 2024', amount_to_pay: '0.00' }, { selected: false });
  // Equal dates are in order, because only a strictly earlier date counts. The text "soon" is not
  // a date and is ignored. With no selected fee, the latest selected date is -Infinity, so nothing
  // can be earlier and the result is false.
  it.each<[selected: string, fees: PayAllFeeItem[], otherDueDates: string[], expected: boolean]>([
    ['only the later fee', [due('01 Mar 2024', false), due('10 Mar 2024', true)], [], true],
    ['both fees', [due('01 Mar 2024', true), due('10 Mar 2024', true)], [], false],
    [
      'one of two fees with the same due date',
      [due('01 Mar 2024', false), due('01 Mar 2024', true)],
      [],
      false,
    ],
    [
      'a fee that is due after one of another class',
      [due('10 Mar 2024', true)],
      ['09 Mar 2024', 'soon'],
      true,
    ],
    ['no fee', [due('01 Mar 2024', false)], ['01 Feb 2024'], false],
    ['a fee that is due after one of zero', [zeroFee, due('1 Mar 2024', true)], [], false],
    [
      'a fee that is due after one of an unknown type',
      [due('1 Feb 2024', false, 'X'), due('1 Mar 2024', true)],
      [],
      false,
    ],
  ])('checks a selection of %s', (_selected, fees, otherDueDates, expected) => {
    expect(isOutOfOrder(fees, otherDueDates)).toBe(expected);
  });
});

it('creates the data and the address of a payment, with all keys in order', () => {
  // Comes first in the input but second in the payment, since transport fees follow finance fees
  // in FINANCE_TYPES.
  const bus = fee({
    finance_type: 'TransportFee',
    finance_id: 9,
    payee_type: 'Student',
    category_id: 4,
    title: 'Bus',
    amount_to_pay: 20.2,
  });
  const tuition = fee({ finance_id: 8, amount_to_pay: '10.1' });
  // This fee and the next must both drop out: one is selected with an amount of 0, the other has
  // nothing due.
  const invalidFee = fee({}, { amountPaying: 0 });
  const zeroFee = fee({ amount_to_pay: '0.00' });
  const data = paymentData(
    5,
    '12',
    selectedFees([bus, invalidFee, zeroFee, tuition]),
    new Date(2024, 2, 5),
  );
  // Added in the same way as in the code, because the result is not exactly 30.3.
  const sum = 10.1 + 20.2;
  // Comparing JSON text also checks the order of the keys, which toEqual would ignore.
  expect(JSON.stringify(data.transactions[2])).toBe(
    '{"amount":20.2,"transaction_date":"Tue Mar 05 2024","finance_id":9,"finance_type":"TransportFee",' +
      '"payee_type":"Student","payee_id":5,"category_id":4,"title":"Bus","payment_mode":"","reference_no":""}',
  );
  // Replaces the transactions with their keys, which shows that numbering starts at 1 and that two
  // of the four fees remain.
  expect(JSON.stringify({ ...data, transactions: Object.keys(data.transactions) })).toBe(
    '{"id":5,"batch_id":"12","transactions":["1","2"],' +
      `"multi_fees_transaction":{"id":5,"amount":${sum},"batch_id":"12","transaction_date":"Tue Mar 05 2024"},` +
      `"transaction_extra":{"total_amount":${sum}},"app":"mobile"}`,
  );
  // The token has characters with a meaning in a query, so they must arrive encoded.
  expect(payAllAddress('https://pay/?a=1', 'x+/=', data)).toBe(
    'https://pay/?a=1&details=x%2B%2F%3D&multi_fees_transaction=%7B%22id%22%3A5%2C%22amount%22%3A' +
      `${sum}%2C%22batch_id%22%3A%2212%22%2C%22transaction_date%22%3A%22Tue%20Mar%2005%202024%22%7D` +
      `&transaction_extra=%7B%22total_amount%22%3A${sum}%7D&app=mobile&id=5&batch_id=12`,
  );
});
