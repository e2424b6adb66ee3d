import { HttpErrorResponse } from '@angular/common/http';

/** What most replies of the school server carry beside their data. */
export interface Reply {
  success?: boolean;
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

export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpErrorResponse ? error.status : undefined;

/** What the server itself says about a refusal or a failed request, for a toast. */
export function reasonOf(error: unknown): string | undefined {
  const reply: unknown =
    error instanceof Refusal ? error.reply : (error as HttpErrorResponse).error;
  const reason = (reply as { error?: unknown } | null)?.error;
  return typeof reason === 'string' ? reason : undefined;
}

/** Servers write flags as 1, "1" or true. */
export const isSet = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1';
