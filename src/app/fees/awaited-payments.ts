import { inject, Service } from '@angular/core';
import { FailureRules } from '../core/loading/failures.service';
import { PersistentStore } from '../core/store/persistent-store';
import { Amount } from '../core/texts/amounts';

const HOUR = 3_600_000;

/**
 * Remembers for which students the user may have just paid, also after a restart of the app. The bank can
 * confirm a payment much later. So the pages ask the user to wait before they pay again: until the total
 * due changes, but not longer than an hour.
 */
@Service()
export class AwaitedPayments {
  private readonly store = inject(PersistentStore);
  /** The latest total due of each student. */
  private readonly totalsDue: Record<string, string> = {};

  /**
   * Options of `load()` for the fees. After a payment, "Something went wrong" would read as if the payment had
   * failed. So only the page says that the fees could not be loaded.
   */
  readonly loadRules: FailureRules = {
    toast: (_, status) => (status === 500 && this.isAwaited() ? null : undefined),
  };

  /** True if a payment for the current student may not be confirmed yet. */
  isAwaited(): boolean {
    return this.student() in this.current();
  }

  /** Call it when the payment page has opened. */
  begin(): void {
    const student = this.student();
    const awaited = { at: Date.now(), due: this.totalsDue[student] };
    this.store.set('awaited_payments', { ...this.current(), [student]: awaited });
  }

  /** Call it with each new total due. If the total changes, the payment counts as confirmed. */
  compare(total?: Amount | null): void {
    const student = this.student();
    const due = (this.totalsDue[student] = String(total ?? ''));
    const { [student]: awaited, ...others } = this.current();
    if (!awaited) return;
    // If the user has paid before the total was loaded, this is the first total to compare with.
    if ((awaited.due ?? due) === due) others[student] = { ...awaited, due };
    this.store.set('awaited_payments', others);
  }

  private current() {
    const now = Date.now();
    const entries = Object.entries(this.store.watch('awaited_payments') ?? {});
    return Object.fromEntries(entries.filter(([, { at }]) => now - at < HOUR));
  }

  private readonly student = () => String(this.store.get('userid'));
}
