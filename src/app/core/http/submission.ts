import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, EMPTY, finalize, identity, Observable, ReplaySubject } from 'rxjs';
import { CommonService } from '../feedback/common.service';

/**
 * How a page sends what the user wrote: one request at a time, perhaps under the loader. Who leaves
 * the page meanwhile hears no more of it, but it is sent all the same. A field of the page:
 * `readonly submission = new Submission()`, then `submission.send(request, 'Loading').subscribe(…)`
 * and `<send-button [sending]="submission.sending()">`.
 */
export class Submission {
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly running = signal(false);
  readonly sending = this.running.asReadonly();

  /** While another request runs, nothing is sent and the answer is empty. */
  send<Reply>(request: Observable<Reply>, loader?: string): Observable<Reply> {
    return defer(() => {
      if (this.running()) return EMPTY;
      this.running.set(true);
      // Between the request and the page: ending a subscription to the request itself would cancel it.
      const answer = new ReplaySubject<Reply>();
      request
        .pipe(
          loader ? this.common.whileLoading(loader) : identity,
          finalize(() => this.running.set(false)),
        )
        .subscribe(answer);
      return answer.pipe(takeUntilDestroyed(this.destroyRef));
    });
  }
}
