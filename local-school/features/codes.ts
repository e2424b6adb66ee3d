import { randomInt, randomUUID } from 'node:crypto';
import { perSchool, type Feature } from '../feature.ts';
import type { Account, School } from '../schools.ts';
import { tokenRecord } from './sign-in.ts';

interface Code {
  value: string;
  accounts: Account[];
  expires: number;
}

const VALID_FOR = 10 * 60_000;

/** The codes under way, by the secret that the app answers with. */
const codesOf = perSchool(() => new Map<string, Code>());

/** What stands in the newest SMS or e-mail that the school has sent. */
export const lastCode = (school: School): string => [...codesOf(school).values()].at(-1)!.value;

const newCode = (accounts: Account[]): Code => {
  const value = String(randomInt(1000, 10_000));
  if (!process.env.VITEST) console.log(`The code for ${accounts[0].full_name} is ${value}.`);
  return { value, accounts, expires: Date.now() + VALID_FOR };
};

const digits = (number: string) => number.replace(/\D/g, '');

/** Sign-in with a code that goes to a mobile number or an e-mail address of the school's records. */
export const feature: Feature = ({ open }) => {
  open.post('/api/app_tokens', (c) => {
    const { school } = c.var;
    const codes = codesOf(school);
    const { type, email, mobile_number = '', otp_secret = '', otp_value } = c.req.query();
    const code = codes.get(otp_secret);

    if (type === 'otp_secret') {
      const accounts = school.accounts.filter((account) =>
        email ? account.email === email : digits(account.mobile_phone) === digits(mobile_number),
      );
      if (!accounts.length)
        return c.json({
          succes: false,
          error: [`${email ? 'email' : 'mobile_number'} is not in records`],
        });
      const secret = randomUUID();
      codes.set(secret, newCode(accounts));
      const [{ user_id, mobile_phone }] = accounts;
      const token = { otp_secret: secret, mobile_identifier: email ?? mobile_phone, user_id };
      return c.json({ succes: true, token });
    }
    if (type === 'otp_resend') {
      if (!code) return c.json({ succes: false, error: ['otp_secret is invalid'] });
      codes.delete(otp_secret);
      codes.set(otp_secret, newCode(code.accounts));
      return c.json({ succes: true });
    }
    if (!code || code.value !== otp_value || code.expires < Date.now())
      return c.json({ succes: false, error: ['otp is invalid'] });
    codes.delete(otp_secret);
    return c.json({ succes: true, token: code.accounts.map(tokenRecord) });
  });
};
