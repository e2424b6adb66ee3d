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
 * One feature of the school server: its routes, with data that only they use. `open` answers
 * anybody, `members` only who is signed in. Keep state with `perSchool`: schools share nothing.
 */
export type Feature = (api: { open: SchoolApi; members: SchoolApi }) => void;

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
