import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { lastInput } from './last-input';

interface SentRequest {
  page: string;
  sentAt: number;
  /** Whether the server has accepted the request. */
  outcome: Promise<boolean>;
}

/**
 * The requests that send the user's input and have no reply yet. `Submission` adds its requests, and
 * `CommonService.mayDiscard` waits for them. Use it directly only for requests without `Submission`:
 * `inFlight.add(outcome)`.
 */
@Service()
export class InFlight {
  private readonly router = inject(Router);
  private readonly requests = new Set<SentRequest>();

  add(outcome: Promise<boolean>): void {
    const request = { page: this.router.url, sentAt: performance.now(), outcome };
    this.requests.add(request);
    void outcome.finally(() => this.requests.delete(request));
  }

  /**
   * Whether all requests of the open page succeed; undefined if none is in flight. Requests of other
   * pages don't count, and neither does a request that is older than the last typed character: the
   * new text is not part of it.
   */
  ofThisPage(): Promise<boolean> | undefined {
    const requests = [...this.requests].filter(
      ({ page, sentAt }) => page === this.router.url && sentAt > lastInput.typedAt,
    );
    if (!requests.length) return undefined;
    return Promise.all(requests.map(({ outcome }) => outcome)).then(async (outcomes) => {
      // The pages handle the reply first.
      await new Promise((resolve) => setTimeout(resolve));
      return outcomes.every(Boolean);
    });
  }
}
