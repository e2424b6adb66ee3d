import { randomInt, randomUUID } from 'node:crypto';
import { perSchool, type Account, type School } from './records/schools.ts';

/** A code on its way to a person. */
export interface Code {
  value: string;
  accounts: Account[];
  expires: number;
  attempts: number;
}

export const VALID_FOR = 300;
export const MOST_ATTEMPTS = 5;

/** The codes under way, by the secret that the app answers with. */
export const codesOf = perSchool(() => new Map<string, Code>());

/** What stands in the newest SMS or e-mail that the school has sent. */
export const lastCode = (school: School): string => [...codesOf(school).values()].at(-1)!.value;

/** Sends a code, and answers with its secret. A visitor has no account, but a telephone. */
export function sendCode(
  school: School,
  accounts: Account[],
  secret = randomUUID() as string,
  receiver = accounts[0]?.full_name,
): string {
  const value = String(randomInt(1000, 10_000));
  const codes = codesOf(school);
  codes.delete(secret);
  codes.set(secret, { value, accounts, expires: Date.now() + VALID_FOR * 1000, attempts: 0 });
  if (!process.env.VITEST) console.log(`The code for ${receiver} is ${value}.`);
  return secret;
}
