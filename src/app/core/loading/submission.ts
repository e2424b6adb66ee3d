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
import { TopicBus } from '../bus/topic-bus';
import { CommonService } from '../feedback/common.service';
import { InFlight } from '../feedback/in-flight';
import { lastInput } from '../feedback/last-input';
import { mayBeStored } from '../http/reply';
import { FailureRules, Failures } from './failures.service';

interface Options extends FailureRules {
  /** Text of the loader that covers the page: see `CommonService.whileLoading`. */
  loader?: string;
  /** The page has emptied its fields, so whatever they contain now is unsaved, even during the request. */
  isEmptied?: boolean;
}

/** How long `moveOn` disables sending, in milliseconds. */
const PAUSE = 500;
const NO_PAUSE = { shownAt: -Infinity, typedAt: -Infinity };

/**
 * Sends the user's input, one request at a time:
 *
 *     readonly submission = new Submission();
 *
 *     this.submission.send(request.pipe(map(assertSuccess))).subscribe(() => this.header().close());
 *
 *     <send-button [sending]="submission.sending()" (send)="save()">Save</send-button>
 *
 * If the request fails, also with status 403, a toast says so and the page stays as it is. If the user
 * leaves the page, the request goes on, and only a failure shows a toast. After a success, the page that is open
 * then reloads, if it uses `onReentry`.
 */
export class Submission {
  private readonly common = inject(CommonService);
  private readonly inFlight = inject(InFlight);
  private readonly failures = inject(Failures);
  private readonly destroyRef = inject(DestroyRef);
  private readonly bus = inject(TopicBus);
  private readonly running = signal(false);
  readonly sending = this.running.asReadonly();
  private readonly replyLost = signal(false);
  /**
   * The last request that changed a record got no reply, so nobody knows what the server has stored. Until a
   * request succeeds, the input counts as unsaved, even if the user has taken the change back:
   * `changed = computed(() => this.submission.unconfirmed() || this.title() !== this.saved.title)`.
   */
  readonly unconfirmed = this.replyLost.asReadonly();
  private movedOn = NO_PAUSE;

  /**
   * Call it when the form shows its next record, or when the button now does the opposite. A quick second
   * tap or key press is meant for the old record, so nothing is sent until half a second after the change
   * is visible, or until the user types a character.
   */
  moveOn(): void {
    const movedOn = { shownAt: Infinity, typedAt: lastInput.typedAt };
    this.movedOn = movedOn;
    // When the second frame starts, the first one is on the screen.
    requestAnimationFrame(() => requestAnimationFrame(() => (movedOn.shownAt = performance.now())));
  }

  /** Ends the pause of `moveOn`, because the user has opened another record. */
  resume(): void {
    this.movedOn = NO_PAUSE;
  }

  /** True while a request is in flight, and for `pause` milliseconds after `moveOn`. */
  isDisabled(pause = PAUSE): boolean {
    const { shownAt, typedAt } = this.movedOn;
    const isPaused = lastInput.actedAt - shownAt < pause && lastInput.typedAt === typedAt;
    return this.running() || isPaused;
  }

  /** Emits the reply. Completes without a reply if the request fails, or if sending is disabled. */
  send<Reply>(
    request: Observable<Reply>,
    { loader, isEmptied, ...rules }: Options = {},
  ): Observable<Reply> {
    return defer(() => {
      if (this.isDisabled()) return EMPTY;
      this.running.set(true);
      this.common.closeToast();
      const end = () => this.running.set(false);
      const succeed = () => {
        this.replyLost.set(false);
        end();
        if (this.destroyRef.destroyed) this.bus.publish('reply:late');
      };
      // The page subscribes to this subject, not to the request, which would be cancelled with the page.
      const reply = new ReplaySubject<Reply>();
      request
        .pipe(
          loader ? this.common.whileLoading(loader) : identity,
          // Must run before the page gets the reply, because the page may send the next request at once.
          tap({ next: succeed, error: end, complete: end }),
          catchError((error: unknown) => {
            if (mayBeStored(error)) this.replyLost.set(true);
            this.failures.show(error, { forbidden: 'stay', ...rules });
            return EMPTY;
          }),
        )
        .subscribe(reply);
      if (!isEmptied)
        this.inFlight.add(lastValueFrom(reply.pipe(map(() => true)), { defaultValue: false }));
      return reply.pipe(takeUntilDestroyed(this.destroyRef));
    });
  }
}
