import type { Context, Hono, MiddlewareHandler } from 'hono';
import type { Account, School } from './records/schools.ts';

/** What the server knows about the sender of a request. */
export interface Env {
  Variables: {
    school: School;
    /** Only set in the routes of `members`. */
    account: Account;
    /** For families, the id of the student that the request is about. */
    studentId?: number;
  };
}
type SchoolApi = Hono<Env>;
export type SchoolContext = Context<Env>;

/**
 * One feature of the school server: its routes, and data that only they use. The routes of `open`
 * answer everybody, the routes of `members` only users who are signed in. Store data with
 * `perSchool`, because schools share nothing.
 */
export type Feature = (api: { open: SchoolApi; members: SchoolApi }) => void;

/** Refuses accounts for which `allowed` is false: `members.get(path, only((account) => account.role === 'employee'), …)`. */
export const only =
  (allowed: (account: Account) => boolean): MiddlewareHandler<Env> =>
  (c, next) =>
    allowed(c.var.account) ? next() : Promise.resolve(c.json({ error: 'not allowed' }, 403));

/** Returns one page of a list. The first page is 1, but some requests call it 0. */
export function pageOf<Row>(rows: Row[], page: string | undefined, length = 10): Row[] {
  const start = ((Number(page) || 1) - 1) * length;
  return rows.slice(start, start + length);
}

/** A list in a reply. The schools send an empty list in different ways: as `[]`, as null, or not at all. */
export const listFor = <Row>({ client_id }: School, rows: Row[]): Row[] | null | undefined =>
  rows.length || client_id === 'riverside' ? rows : client_id === 'hilltop' ? null : undefined;
