import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defer,
  EMPTY,
  identity,
  lastValueFrom,
  map,
  Observable,
  ReplaySubject,
  tap,
} from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { InFlight } from '../feedback/in-flight';
import { lastInput } from '../feedback/last-input';
import { FailureRules, Failures } from './failures.service';

interface Options extends FailureRules {
  /** Text of the shared loader. */
  loader?: string;
}

/** How long `moveOn` disables sending, in milliseconds. */
const PAUSE = 500;
const NO_PAUSE = { shownAt: -Infinity, typedAt: -Infinity };

/**
 * Sends what the user wrote, one request at a time. A failed request, 403 included, shows a toast and
 * leaves the page as it was. If the user leaves the page, the request goes on, and only a failure
 * shows a toast.
 *
 * A field of the page: `readonly submission = new Submission()`, then
 * `submission.send(request.pipe(map(assertSuccess)), { loader: 'Saving' }).subscribe(() => …)` and
 * `<send-button [sending]="submission.sending()">`.
 */
export class Submission {
  private readonly common = inject(CommonService);
  private readonly inFlight = inject(InFlight);
  private readonly failures = inject(Failures);
  private readonly destroyRef = inject(DestroyRef);
  private readonly running = signal(false);
  readonly sending = this.running.asReadonly();
  private movedOn = NO_PAUSE;

  /**
   * Call it when the form shows its next record, or when the button now does the opposite. An impatient
   * second tap or key press is meant for what was there before, so it sends nothing: until half a second
   * after the change is visible, or until the user types a character.
   */
  moveOn(): void {
    const movedOn = { shownAt: Infinity, typedAt: lastInput.typedAt };
    this.movedOn = movedOn;
    // The second frame starts after the first one is on the screen.
    requestAnimationFrame(() => requestAnimationFrame(() => (movedOn.shownAt = performance.now())));
  }

  /** Ends the pause of `moveOn`, because the user has opened another record. */
  resume(): void {
    this.movedOn = NO_PAUSE;
  }

  /** Nothing can be sent now: a request is in flight, or the form has just moved on. */
  isDisabled(): boolean {
    const { shownAt, typedAt } = this.movedOn;
    const isPaused = lastInput.actedAt - shownAt < PAUSE && lastInput.typedAt === typedAt;
    return this.running() || isPaused;
  }

  /** Emits the answer. Completes without one if the request fails, or if sending is disabled. */
  send<Reply>(request: Observable<Reply>, { loader, ...rules }: Options = {}): Observable<Reply> {
    return defer(() => {
      if (this.isDisabled()) return EMPTY;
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
          catchError((error: unknown) => {
            this.failures.show(error, { forbidden: 'stay', ...rules });
            return EMPTY;
          }),
        )
        .subscribe(answer);
      this.inFlight.add(lastValueFrom(answer.pipe(map(() => true)), { defaultValue: false }));
      return answer.pipe(takeUntilDestroyed(this.destroyRef));
    });
  }
}
