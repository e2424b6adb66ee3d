import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { lastValueFrom, map, Observable } from 'rxjs';
import { Failures } from '../../core/loading/failures.service';
import { assertSuccess, listOf } from '../../core/http/reply';
import { ROWS_PER_STEP } from '../../core/lists/more-rows';
import { CalendarEventData, dayBeyond, EventDateRange, EventTab } from './calendar';
import { CalendarReply, EventService } from './event.service';

type Side = 'past' | 'future';
type Result = { reply?: CalendarReply; error?: unknown };

/**
 * The events of one tab. The list starts with the days that the server chooses. Then it loads a period of days
 * at a time, before or after them. `range` changes only when a reply has arrived. So after a failure, the same
 * period is requested again, and no day is missing or shows twice.
 */
export class EventList {
  private readonly service = inject(EventService);
  private readonly failures = inject(Failures);
  private readonly destroyRef = inject(DestroyRef);
  private range?: EventDateRange;
  /** The sides with a request in flight. `load` replaces this object, so that late replies to older requests are ignored. */
  private inFlight: Partial<Record<Side, boolean>> = {};

  /** "future" has the days that the server has chosen, and all later ones. Undefined until the first reply. */
  private readonly events = signal<Record<Side, CalendarEventData[]> | undefined>(undefined);
  /** How many events of each side the page shows. */
  private readonly visibleCounts = signal({ past: 0, future: 0 });
  private readonly state = signal<'idle' | 'loading' | 'failed'>('idle');

  private readonly visiblePast = computed(() => {
    const past = this.events()?.past ?? [];
    return past.slice(Math.max(0, past.length - this.visibleCounts().past));
  });
  readonly rows = computed(
    () => [
      ...this.visiblePast(),
      ...(this.events()?.future.slice(0, this.visibleCounts().future) ?? []),
    ],
    // Without new events, the array stays the same. Otherwise `<list-end>` would request the next days at once.
    { equal: (old, rows) => old.length === rows.length && old.every((row, i) => row === rows[i]) },
  );
  /** The number of the row that is at the top when the tab opens. Above it are earlier days. */
  readonly firstRow = computed(() => this.visiblePast().length);
  readonly empty = computed(() => !!this.events() && !this.rows().length);
  /** `loading` and `failed` are about the end of the list, not about earlier days. */
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly refreshing = signal(false);

  constructor(readonly tab: EventTab) {}

  /** Loads the first days. The old days stay until the reply. If the request fails, returns the error. */
  async load(): Promise<unknown> {
    const inFlight = (this.inFlight = {});
    const isNew = !this.events();
    this.state.set(isNew ? 'loading' : 'idle');
    this.refreshing.set(true);
    const { reply, error } = await this.request();
    if (inFlight !== this.inFlight) return undefined;
    this.refreshing.set(false);
    if (reply) {
      // The page may have requested more days during the reload. They follow the old ones, so ignore them too.
      this.inFlight = {};
      this.state.set('idle');
      this.range = { pastDate: reply.start_date, futureDate: reply.last_date };
      this.events.set({ past: [], future: eventsOf(reply) });
      this.visibleCounts.set({ past: 0, future: 0 });
      this.showMore('future');
    }
    this.finish(error, isNew);
    return error;
  }

  /** Shows more of the loaded events. If there are none, loads the next days with events. */
  async loadMore(side: Side = 'future'): Promise<void> {
    if (!this.range && this.failed()) await this.load();
    else if (!this.showMore(side)) {
      await this.preload(side);
      this.showMore(side);
    }
  }

  /** Loads the next days, but doesn't show them yet. */
  async preload(side: Side): Promise<void> {
    const { inFlight, range } = this;
    if (!range || inFlight[side]) return;
    inFlight[side] = true;
    if (side === 'future') this.state.set('loading');
    let error: unknown;
    // In the holidays, a period may have no events, and the list would seem to end there. So up to four load.
    for (let periods = 0; periods < 4; periods++) {
      const result = await this.request({ search: side, date: dayBeyond(range, side) });
      if (inFlight !== this.inFlight) return;
      error = result.error;
      if (!result.reply || this.add(result.reply, side, range)) break;
    }
    inFlight[side] = false;
    this.finish(error, side === 'future');
  }

  /** Adds the days of a reply. Returns false if they have no events. */
  private add(reply: CalendarReply, side: Side, range: EventDateRange): boolean {
    const added = eventsOf(reply);
    if (side === 'past') range.pastDate = reply.start_date;
    else range.futureDate = reply.last_date;
    this.events.update((events) => {
      const { past, future } = events!;
      return side === 'past'
        ? { past: [...added, ...past], future }
        : { past, future: [...future, ...added] };
    });
    return added.length > 0;
  }

  private showMore(side: Side): boolean {
    const oldCount = this.visibleCounts()[side];
    const newCount = Math.min(this.events()?.[side].length ?? 0, oldCount + ROWS_PER_STEP);
    this.visibleCounts.update((counts) => ({ ...counts, [side]: newCount }));
    return newCount > oldCount;
  }

  /** A failure at the end of the list shows there. Other failures show a toast. */
  private finish(error: unknown, isAtEnd: boolean): void {
    if (isAtEnd) this.state.set(error ? 'failed' : 'idle');
    if (error) this.failures[isAtEnd ? 'mention' : 'show'](error, { forbidden: 'stay' });
  }

  private request(period?: { search: Side; date: string }): Promise<Result> {
    const result: Observable<Result> = this.service.loadEvents(this.tab, period).pipe(
      map((reply) => ({ reply: assertSuccess(reply) })),
      takeUntilDestroyed(this.destroyRef),
    );
    return lastValueFrom(result, { defaultValue: {} }).catch((error: unknown) => ({ error }));
  }
}

const eventsOf = (reply: CalendarReply) =>
  listOf('events')(reply)
    .map((record) => new CalendarEventData(record))
    .filter(({ data }) => data);
