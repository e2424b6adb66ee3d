/*
 * Checks which message stops a single payment, and how the chosen amount gets into the payment
 * address.
 */
import { Fees } from './models';
import { paymentError, withAmount } from './single-payment';

// The order of the checks matters: a paid fee gives "no payment required" even if payment is
// disabled. Without partial payment, the amount is not checked, so 0 passes.
it.each<[fee: object, payment: object | null, amount: number, error?: string]>([
  [{}, { partial_payment_enabled: true }, 750],
  [{}, { partial_payment_enabled: true }, 1500],
  [{}, { partial_payment_enabled: true }, 1500.01, 'errors.payment_amount_limit'],
  [{}, { partial_payment_enabled: true }, 0, 'errors.empty_input'],
  [{}, {}, 0],
  [{}, { payment_enabled: false }, 750, 'alert.not_available'],
  [{}, null, 750, 'alert.not_available'],
  [{ paid: true }, { payment_enabled: false }, 750, 'alert.no_payment_required'],
  [{ due_amount: '0.00' }, {}, 750, 'alert.no_payment_required'],
  [{ due_amount: '1,820.50' }, { partial_payment_enabled: true }, 1820.5],
  [{ due_amount: '1,820.50' }, { partial_payment_enabled: true }, NaN, 'errors.empty_input'],
])('for the fee %j with %j, a payment of %d gives the error %s', (fee, payment, amount, error) => {
  const fees = new Fees({
    fee_details: { due_amount: '1500.00', ...fee },
    online_payment_details: payment && { payment_enabled: true, ...payment },
  });
  expect(paymentError(fees, amount)).toBe(error);
});

// Only the first amount changes. An address without "%26" after the number, or without the double
// encoding, stays as it is.
it.each([
  ['a%255Bamount%255D%3D1500.00%26b', 'a%255Bamount%255D%3D750.5%26b'],
  [
    'a%255Bamount%255D%3D1%26b%255Bamount%255D%3D2%26',
    'a%255Bamount%255D%3D750.5%26b%255Bamount%255D%3D2%26',
  ],
  ['a%255Bamount%255D%3D1500.00', 'a%255Bamount%255D%3D1500.00'],
  ['a?amount=1500.00&b', 'a?amount=1500.00&b'],
])('writes the amount into %s', (address, expected) => {
  expect(withAmount(address, 750.5)).toBe(expected);
});
