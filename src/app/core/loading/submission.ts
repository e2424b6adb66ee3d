import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defer,
  EMPTY,
  identity,
  lastValueFrom,
  Observable,
  ReplaySubject,
  tap,
} from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { noteArrival, noteSending } from '../feedback/sent';
import { FailureRules, Failures } from './failures.service';

interface Options extends FailureRules {
  /** Text of the shared loader. */
  loader?: string;
}

/**
 * How a page sends what the user wrote: one request at a time. A failure, 403 too, is told and leaves
 * the page as it was. Who leaves it meanwhile hears only of a failure; it is sent all the same.
 *
 * A field of the page: `readonly submission = new Submission()`, then
 * `submission.send(request.pipe(map(assertSuccess)), { loader: 'Saving' }).subscribe(() => …)` and
 * `<send-button [sending]="submission.sending()">`. A form that goes on with the next record calls
 * `submission.moveOn()`: a second tap on its button was meant for the one before.
 */
export class Submission {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly destroyRef = inject(DestroyRef);
  private readonly running = signal(false);
  readonly sending = this.running.asReadonly();
  private movedOnAt = -Infinity;

  moveOn(): void {
    this.movedOnAt = performance.now();
  }

  /** Nothing can be sent: a request runs, or the form has moved on less than half a second ago. */
  isDeaf(): boolean {
    return this.running() || performance.now() - this.movedOnAt < 500;
  }

  /** The answer; nothing when the request fails, or when another one runs and this is not sent. */
  send<Reply>(request: Observable<Reply>, { loader, ...rules }: Options = {}): Observable<Reply> {
    return defer(() => {
      if (this.isDeaf()) return EMPTY;
      this.running.set(true);
      this.common.closeToast();
      const end = () => this.running.set(false);
      // Between the request and the page: ending a subscription to the request itself would cancel it.
      const answer = new ReplaySubject<Reply>();
      request
        .pipe(
          loader ? this.common.whileLoading(loader) : identity,
          // Before the page hears of it, which may send the next one at once.
          tap({ next: end, error: end, complete: end }),
          tap(noteArrival),
          catchError((error: unknown) => {
            this.failures.show(error, { forbidden: 'stay', ...rules });
            return EMPTY;
          }),
        )
        .subscribe(answer);
      noteSending(lastValueFrom(answer, { defaultValue: undefined }));
      return answer.pipe(takeUntilDestroyed(this.destroyRef));
    });
  }
}
