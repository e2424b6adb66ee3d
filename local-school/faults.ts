import type { HttpBindings } from '@hono/node-server';
import type { MiddlewareHandler } from 'hono';

/** What goes wrong with the next replies to a path. */
export interface Fault {
  /** Part of the path that is hit: "/api/news.json". */
  path: string;
  /** Answer with this status; 0: no answer at all. Without one, the true answer comes (late, say). */
  status?: number;
  body?: object;
  /** Milliseconds until the answer. */
  delay?: number;
  /** How many replies are hit; 1 when not given. */
  times?: number;
}

/** Lets the servers misbehave on request, for tests and for trying things out by hand. */
export class Faults {
  private faults: Fault[] = [];

  add(fault: Fault): void {
    this.faults.push({ times: 1, ...fault });
  }

  /** All is well again. */
  clear(): void {
    this.faults = [];
  }

  readonly middleware: MiddlewareHandler<{ Bindings: HttpBindings }> = async (c, next) => {
    const fault = this.faults.find(({ path, times }) => times && c.req.url.includes(path));
    if (!fault || c.req.method === 'OPTIONS') return next();
    fault.times!--;
    if (fault.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay));
    if (fault.status === undefined) return next();
    if (fault.status === 0) c.env.incoming.destroy();
    return c.json(fault.body ?? { error: 'as asked' }, (fault.status || 500) as 500);
  };
}
