import { randomInt, randomUUID } from 'node:crypto';
import { perSchool, type Account, type School } from './records/schools.ts';

/** A one-time code that was sent to a person. */
export interface Code {
  value: string;
  accounts: Account[];
  expires: number;
  attempts: number;
}

export const VALID_SECONDS = 300;
export const MAX_ATTEMPTS = 5;

/** The codes that nobody has used yet, by their secret. The app sends the secret back with the code. */
export const codesOf = perSchool(() => new Map<string, Code>());

/** The code in the newest SMS or e-mail from the school. */
export const lastCode = (school: School): string => [...codesOf(school).values()].at(-1)!.value;

/** Sends a code and returns its secret. Visitors have no account: their `receiver` is a phone number. */
export function sendCode(
  school: School,
  accounts: Account[],
  secret = randomUUID() as string,
  receiver = accounts[0]?.full_name,
): string {
  const value = String(randomInt(1000, 10_000));
  const codes = codesOf(school);
  codes.delete(secret);
  codes.set(secret, { value, accounts, expires: Date.now() + VALID_SECONDS * 1000, attempts: 0 });
  if (!process.env.VITEST) console.log(`The code for ${receiver} is ${value}.`);
  return secret;
}
