import { HttpErrorResponse } from '@angular/common/http';
import { MonoTypeOperatorFunction, tap } from 'rxjs';

/** The fields that most replies of the school's server have in addition to their data. */
export interface Reply {
  success?: boolean | number | string;
  error?: string;
}

/** The server has refused a request, but with a status of success. */
export class Refusal extends Error {
  constructor(readonly reply: Reply) {
    super(reply.error);
  }
}

/** A reply for an account or a school that is no longer the current one. No page may show or store it. */
export class Outdated extends Error {}

/**
 * The server can refuse a request with status 200. `request.pipe(map(assertSuccess))` turns this into a
 * failure like any other.
 */
export function assertSuccess<Answer extends Reply>(reply: Answer): Answer {
  if (reply.success !== true) throw new Refusal(reply);
  return reply;
}

/** Like `assertSuccess`, for replies that may have a `success` of 1 instead of true. */
export function assertSuccessFlag<Answer extends Reply>(reply: Answer): Answer {
  if (!isSet(reply.success)) throw new Refusal(reply);
  return reply;
}

/**
 * Like `assertSuccess`, for replies that may lack `success`: `map(assertData('school_details'))`. A reply
 * is a refusal only if `success` is false and all the named data is missing.
 */
export const assertData =
  (...names: string[]) =>
  <Answer extends Reply>(reply: Answer): Answer => {
    const data = reply as Record<string, unknown>;
    const isDenied = reply.success != null && !isSet(reply.success);
    if (isDenied && names.every((name) => data[name] == null)) throw new Refusal(reply);
    return reply;
  };

/**
 * Takes a list from a reply, without its empty entries: `map(listOf('albums'))`. If the list is missing, the
 * result is empty, or a failure if the server has refused the request.
 */
export const listOf =
  <Name extends string>(name: Name) =>
  <Row>(reply: Reply & { [name in Name]?: Row[] | null }): Row[] =>
    entriesIn(assertData(name)(reply)[name]);

/** The entries of a server's list. The list may be null, and so may some of its entries. */
export const entriesIn = <Row>(list?: readonly (Row | null | undefined)[] | null): Row[] =>
  (list ?? []).filter((entry) => entry != null);

const isRecord = (value: unknown) =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Removes the empty entries from all lists of records in a reply, at any depth, because a page would fail to
 * show them. Other lists keep theirs, such as the values of a chart.
 */
export function dropEmptyEntries(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  if (Array.isArray(value) && value.includes(null)) {
    const entries = entriesIn<unknown>(value);
    if (entries.length && entries.every(isRecord)) value.splice(0, value.length, ...entries);
  }
  Object.values(value).forEach(dropEmptyEntries);
}

/** The HTTP status of a failed request. Undefined for a refusal, which has the status 200. */
export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpErrorResponse ? error.status : undefined;

/**
 * Whether the server may have stored the request although it failed. If its reply got lost, nobody knows. A
 * refusal stores nothing.
 */
export const mayBeStored = (error: unknown): boolean => {
  const status = statusOf(error);
  return status !== undefined && (status < 400 || status >= 500);
};

/**
 * Runs the callback if the request fails although the server may have carried it out. The page may then show
 * the old state, so load it again:
 * `request.pipe(afterLostReply(() => this.post.reload({ afterSending: true })))`.
 */
export const afterLostReply = <Answer>(callback: () => void): MonoTypeOperatorFunction<Answer> =>
  tap({
    error: (error: unknown) => {
      if (mayBeStored(error)) callback();
    },
  });

/** The server's reasons for a refusal or a failed request. For a form, it sends a list for each field. */
export function reasonsOf(error: unknown): string[] {
  const reply: unknown =
    error instanceof Refusal ? error.reply : (error as { error?: unknown } | undefined)?.error;
  // The browser's own error, because the request never arrived.
  if (reply instanceof Error) return [];
  const { error: reason, description, errors, message } = Object(reply) as Record<string, unknown>;
  return [reason, description, errors, message].map(textsIn).find(({ length }) => length) ?? [];
}

const textsIn = (value: unknown): string[] => {
  if (typeof value === 'string') return value.trim() ? [value] : [];
  return Object.values(value ?? {}).flatMap(textsIn);
};

/** The first reason for a failure, for a toast. Some reasons are codes. The page has texts for them. */
export const reasonOf = (error: unknown): string | undefined => reasonsOf(error)[0];

/** Reads a flag, which servers send as 1, "1" or true: `isSet(reply.can_edit)`. */
export const isSet = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1';
