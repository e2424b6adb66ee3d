import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { MiddlewareHandler } from 'hono';

/** What goes wrong with the next replies to a path. */
export interface Fault {
  /** Part of the address that is hit: "api/news.json". */
  path: string;
  /** Only requests of this method: "POST". */
  method?: string;
  /** Answer with this status; 0: no answer at all, as without a network. Without one, the true answer comes (late, say). */
  status?: number;
  body?: object;
  /** Milliseconds until the answer. */
  delay?: number;
  /** How many replies are hit; 1 when not given. */
  times?: number;
}

/** A reply that waits for the test. */
export interface HeldReply {
  /** The request has arrived. */
  readonly asked: Promise<void>;
  /** Lets the reply go. */
  release(): void;
}

interface Entry extends Fault {
  times: number;
  arrived?: () => void;
  released?: Promise<void>;
  release?: () => void;
}

/** Lets the servers misbehave on request, for tests and for trying things out by hand. */
export class Faults {
  private entries: Entry[] = [];
  private readonly spoilt = new Set<string>();

  add(fault: Fault): void {
    this.entries.push({ times: 1, ...fault });
  }

  /**
   * Keeps the next reply to a path back, so that a test decides what comes first:
   * `const reply = faults.hold('api/news.json'); …; await reply.asked; …; reply.release()`.
   */
  hold(path: string, fault: Omit<Fault, 'path' | 'times'> = {}): HeldReply {
    const { promise: asked, resolve: arrived } = Promise.withResolvers<void>();
    const { promise: released, resolve: release } = Promise.withResolvers<void>();
    this.entries.push({ ...fault, path, times: 1, arrived, released, release });
    return { asked, release };
  }

  /** All is well again; held replies go. */
  clear(): void {
    this.entries.forEach((entry) => entry.release?.());
    this.entries = [];
  }

  /** Whether a reply to this address was an error because it was asked for. */
  hit(url: string): boolean {
    return this.spoilt.has(url);
  }

  readonly middleware: MiddlewareHandler<{ Bindings: HttpBindings }> = async (c, next) => {
    const { method, url } = c.req;
    const entry = this.entries.find(
      (one) => one.times && url.includes(one.path) && (one.method ?? method) === method,
    );
    if (!entry || method === 'OPTIONS') return next();
    entry.times--;
    entry.arrived?.();
    await entry.released;
    if (entry.delay) await new Promise((resolve) => setTimeout(resolve, entry.delay));
    if (entry.status === undefined) return next();
    this.spoilt.add(url);
    if (entry.status === 0) {
      // A socket that only closes makes browsers ask a second time by themselves; nonsense on it doesn't.
      c.env.incoming.socket.end('nonsense');
      return RESPONSE_ALREADY_SENT;
    }
    return c.json(entry.body ?? { error: 'as asked' }, entry.status as 500);
  };
}
