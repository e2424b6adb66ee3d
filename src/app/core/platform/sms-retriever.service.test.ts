/*
 * Checks that a code is a run of exactly the requested number of digits, without letters, digits
 * or underscores directly beside it.
 */
import { SmsRetrieverService } from './sms-retriever.service';

it.each([
  ['Your code is 0417 for Riverside', 4, '0417'],
  ['Code:0417.', 4, '0417'],
  ['Call 01632960001 about 41725', 4, null],
  ['2026 or 0417', 4, '2026'],
  ['A0417 and 0417_', 4, null],
  ['٠٤١٧', 4, null],
  ['0417 then 123456', 6, '123456'],
])('finds in "%s" the code with %i digits: %s', (message, length, code) => {
  expect(new SmsRetrieverService().extractDigits(message, length)).toBe(code);
});
