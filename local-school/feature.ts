import type { Context, Hono, MiddlewareHandler } from 'hono';
import type { Account, School } from './records/schools.ts';

/** What every request to a school knows of its sender. */
export interface Env {
  Variables: {
    school: School;
    /** Set behind `members` only. */
    account: Account;
    /** Id of the student that a student's or guardian's token names. */
    studentId?: number;
  };
}
type SchoolApi = Hono<Env>;
export type SchoolContext = Context<Env>;

/**
 * One feature of the school server: its routes with its own sample data. `open` answers anybody,
 * `members` only who is signed in. Keep state with `perSchool`: schools share nothing.
 */
export type Feature = (api: { open: SchoolApi; members: SchoolApi }) => void;

/** Data of a feature, made for each school when it is first asked for. */
export function perSchool<Data>(make: (school: School) => Data): (school: School) => Data {
  const bySchool = new WeakMap<School, Data>();
  return (school) => {
    if (!bySchool.has(school)) bySchool.set(school, make(school));
    return bySchool.get(school)!;
  };
}

/** Lets only the accounts through that the test allows: `members.get(path, only((a) => a.role === 'employee'), …)`. */
export const only =
  (allowed: (account: Account) => boolean): MiddlewareHandler<Env> =>
  (c, next) =>
    allowed(c.var.account) ? next() : Promise.resolve(c.json({ error: 'not allowed' }, 403));

/** The part of a list that a request asks for. Pages count from 1; some ask for the first one as 0. */
export function pageOf<Row>(rows: Row[], page: string | undefined, length = 10): Row[] {
  const start = ((Number(page) || 1) - 1) * length;
  return rows.slice(start, start + length);
}

/** A list in a reply. When nothing is in it, it is empty at one school, null or absent at the others. */
export const listFor = <Row>({ client_id }: School, rows: Row[]): Row[] | null | undefined =>
  rows.length || client_id === 'riverside' ? rows : client_id === 'hilltop' ? null : undefined;

/** A moment relative to now, so that the school's days never grow old. */
export function daysFromNow(days: number, time = '09:00'): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  const [hours, minutes] = time.split(':').map(Number);
  date.setHours(hours, minutes, 0, 0);
  return date;
}

/** A calendar day as the server writes it: YYYY-MM-DD. */
export function dayText(date: Date): string {
  const two = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/** From 0 to 1, and always the same for the same numbers: for samples that look like life. */
export function chance(...numbers: number[]): number {
  let mix = 0x9e3779b9;
  for (const number of numbers) {
    mix = Math.imul(mix ^ number, 0x85ebca6b);
    mix ^= mix >>> 13;
  }
  return (Math.imul(mix, 0xc2b2ae35) >>> 8) / 2 ** 24;
}
