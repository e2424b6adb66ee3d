/*
 * Answers one address that serves the whole sign-in by code. A request of type `otp_secret` finds
 * the accounts for an e-mail address or number and has a code sent, `otp_resend` sends again under
 * the same secret, and other types exchange secret and value for tokens. The secret ties these
 * requests together through the school's map of codes.
 */
import { codesOf, MAX_ATTEMPTS, sendCode } from '../codes.ts';
import type { Feature } from '../feature.ts';
import { tokenRecord } from './sign-in.ts';

const digits = (number: string) => number.replace(/\D/g, '');

/** Signing in with a code that the school sends to the user's mobile number or e-mail address. */
export const feature: Feature = ({ open }) => {
  open.post('/api/app_tokens', (c) => {
    const { school } = c.var;
    const { type, email, mobile_number = '', otp_secret = '', otp_value } = c.req.query();
    const code = codesOf(school).get(otp_secret);

    if (type === 'otp_secret') {
      const accounts = school.accounts.filter(
        (account) =>
          !account.closed &&
          (email
            ? account.email === email.toLowerCase()
            : digits(account.mobile_phone) === digits(mobile_number)),
      );
      if (!accounts.length)
        return c.json({
          succes: false,
          error: [`${email ? 'email' : 'mobile_number'} is not in records`],
        });
      const [{ user_id, mobile_phone, email: address }] = accounts;
      const token = {
        otp_secret: sendCode(school, accounts),
        mobile_identifier: email ? address : mobile_phone,
        user_id,
      };
      return c.json({ succes: true, token });
    }
    if (!code) return c.json({ succes: false, error: ['otp_secret is invalid'] });
    if (type === 'otp_resend') {
      sendCode(school, code.accounts, otp_secret);
      return c.json({});
    }
    // The attempt is counted before the value is compared, so right and wrong values both use one
    // up. Attempt number MAX_ATTEMPTS is the last that can succeed.
    const isInvalid = ++code.attempts > MAX_ATTEMPTS || code.expires < Date.now();
    if (isInvalid || code.value !== otp_value)
      return c.json({ succes: false, error: ['otp is invalid'] });
    // Deleting the code makes it work only once.
    codesOf(school).delete(otp_secret);
    return c.json({ succes: true, token: code.accounts.map(tokenRecord) });
  });
};
