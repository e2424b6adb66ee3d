import { inject, Service } from '@angular/core';
import { PersistentStore } from '../core/store/persistent-store';
import { Amount } from '../core/texts/amounts';

const AN_HOUR = 3_600_000;

/**
 * Remembers, also after a restart, for which student somebody may have just paid, as the bank may
 * confirm it much later: until another sum is due in all, or for an hour, the pages ask to wait before
 * he pays again.
 */
@Service()
export class AwaitedPayments {
  private readonly store = inject(PersistentStore);
  /** What the list of dues has last said for each student. */
  private readonly shown: Record<string, string> = {};

  /** For the student whose fees are on the screen. */
  isAwaited(): boolean {
    return this.student() in this.current();
  }

  /** The payment page has opened. */
  begin(): void {
    const student = this.student();
    const awaited = { at: Date.now(), due: this.shown[student] };
    this.store.set('awaited_payments', { ...this.current(), [student]: awaited });
  }

  /** What is due in all, as the server has just said. */
  compare(total?: Amount | null): void {
    const student = this.student();
    const due = (this.shown[student] = String(total ?? ''));
    const { [student]: awaited, ...others } = this.current();
    if (!awaited) return;
    // Who has paid without having seen the list began without a sum.
    if ((awaited.due ?? due) === due) others[student] = { ...awaited, due };
    this.store.set('awaited_payments', others);
  }

  private current() {
    const now = Date.now();
    const entries = Object.entries(this.store.watch('awaited_payments') ?? {});
    return Object.fromEntries(entries.filter(([, { at }]) => now - at < AN_HOUR));
  }

  private readonly student = () => String(this.store.get('userid'));
}
