import { HttpErrorResponse } from '@angular/common/http';

/** What most replies of the school server carry beside their data. */
export interface Reply {
  success?: boolean | number | string;
  error?: string;
}

/** The server refused although it answered. */
export class Refusal extends Error {
  constructor(readonly reply: Reply) {
    super(reply.error);
  }
}

/** The user has left the account or the school for which the reply came: nobody may see or store it. */
export class Outdated extends Error {}

/** `map(assertSuccess)` makes a refusal a failure like any other: the server can refuse with status 200. */
export function assertSuccess<Answer extends Reply>(reply: Answer): Answer {
  if (reply.success !== true) throw new Refusal(reply);
  return reply;
}

/** The same where `success` may also be written as 1. */
export function assertSuccessFlag<Answer extends Reply>(reply: Answer): Answer {
  if (!isSet(reply.success)) throw new Refusal(reply);
  return reply;
}

/**
 * `map(assertData('school_details'))`, where replies may lack `success`: only one that denies it and
 * brings none of the data is a refusal.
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
 * `map(listOf('albums'))`: the list in a reply, without empty entries. One that is missing or null is
 * empty, unless that is a refusal.
 */
export const listOf =
  <Name extends string>(name: Name) =>
  <Row>(reply: Reply & { [name in Name]?: Row[] | null }): Row[] =>
    entriesIn(assertData(name)(reply)[name]);

/** A list may be null, and so may an entry: it hides none of the others. */
export const entriesIn = <Row>(list?: readonly (Row | null | undefined)[] | null): Row[] =>
  (list ?? []).filter((entry) => entry != null);

const isRecord = (value: unknown) =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Takes the empty entries out of all lists of records in a reply, at any depth: one would stop the page
 * that shows the others. Lists of anything else keep them, such as the months of a chart.
 */
export function dropEmptyEntries(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  if (Array.isArray(value) && value.includes(null)) {
    const entries = entriesIn<unknown>(value);
    if (entries.length && entries.every(isRecord)) value.splice(0, value.length, ...entries);
  }
  Object.values(value).forEach(dropEmptyEntries);
}

export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpErrorResponse ? error.status : undefined;

/** All that the server itself says about a refusal or a failed request; forms answer with a list for each field. */
export function reasonsOf(error: unknown): string[] {
  const reply: unknown =
    error instanceof Refusal ? error.reply : (error as { error?: unknown } | undefined)?.error;
  // What the browser itself says of a request that never arrived.
  if (reply instanceof Error) return [];
  const { error: reason, description, errors, message } = Object(reply) as Record<string, unknown>;
  return [reason, description, errors, message].map(textsIn).find(({ length }) => length) ?? [];
}

const textsIn = (value: unknown): string[] => {
  if (typeof value === 'string') return value.trim() ? [value] : [];
  return Object.values(value ?? {}).flatMap(textsIn);
};

/** The first of the `reasonsOf` a failure, for a toast. Some are codes, which the page has texts for. */
export const reasonOf = (error: unknown): string | undefined => reasonsOf(error)[0];

/** Servers write flags as 1, "1" or true. */
export const isSet = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1';
