import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context, MiddlewareHandler } from 'hono';

/** A fault in the next replies to a path. */
export interface Fault {
  /** Part of the address: "api/news.json". */
  path: string;
  /** Only for requests with this method: "POST". */
  method?: string;
  /** 0 closes the connection without a reply, as if the phone had no network. Without a status, the normal reply is sent. */
  status?: number;
  /**
   * The server carries out the request first, so only its reply gets lost, or is late:
   * `{ status: 0, afterStoring: true }`, `{ delay: 3000, afterStoring: true }`.
   */
  afterStoring?: boolean;
  body?: object;
  /** Milliseconds before the reply. */
  delay?: number;
  /** The number of replies with this fault. Default: 1. */
  times?: number;
}

/** A reply that the server holds back until the test releases it. */
export interface HeldReply {
  /** Resolves when the request has arrived. */
  readonly arrived: Promise<void>;
  release(): void;
}

interface Entry extends Fault {
  times: number;
  markArrived?: () => void;
  released?: Promise<void>;
  release?: () => void;
}

/** Makes the servers fail, for tests and for trying things out by hand. */
export class Faults {
  private entries: Entry[] = [];
  private readonly replacedUrls = new Set<string>();

  add(fault: Fault): void {
    this.entries.push({ times: 1, ...fault });
  }

  /**
   * Holds back the next reply to a path, so that a test controls the order of events:
   * `const reply = faults.hold('api/news.json'); …; await reply.arrived; …; reply.release()`.
   */
  hold(path: string, fault: Omit<Fault, 'path' | 'times'> = {}): HeldReply {
    const { promise: arrived, resolve: markArrived } = Promise.withResolvers<void>();
    const { promise: released, resolve: release } = Promise.withResolvers<void>();
    this.entries.push({ ...fault, path, times: 1, markArrived, released, release });
    return { arrived, release };
  }

  /** Removes all faults, and sends the replies that were held back. */
  clear(): void {
    this.entries.forEach((entry) => entry.release?.());
    this.entries = [];
  }

  /** Whether a fault has replaced a reply from this address. */
  hit(url: string): boolean {
    return this.replacedUrls.has(url);
  }

  readonly middleware: MiddlewareHandler<{ Bindings: HttpBindings }> = async (c, next) => {
    const { method, url } = c.req;
    const entry = this.entries.find(
      (fault) => fault.times && url.includes(fault.path) && (fault.method ?? method) === method,
    );
    if (!entry || method === 'OPTIONS') return next();
    entry.times--;
    if (entry.afterStoring) await next();
    entry.markArrived?.();
    await entry.released;
    if (entry.delay) await new Promise((resolve) => setTimeout(resolve, entry.delay));
    if (entry.status === undefined) return entry.afterStoring ? undefined : next();
    this.replacedUrls.add(url);
    if (!entry.afterStoring) return failure(c, entry);
    // After `next()`, a returned response is ignored. A second one would inherit the headers of the first.
    c.res = undefined;
    c.res = failure(c, entry);
  };
}

function failure(c: Context<{ Bindings: HttpBindings }>, { status, body }: Fault): Response {
  if (status === 0) {
    // If the connection just closes, browsers repeat the request. After an invalid reply, they don't.
    c.env.incoming.socket.end('nonsense');
    return RESPONSE_ALREADY_SENT;
  }
  return c.json(body ?? { error: 'as asked' }, status as 500);
}
