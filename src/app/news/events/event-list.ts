import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { lastValueFrom, map, Observable } from 'rxjs';
import { Failures } from '../../core/loading/failures.service';
import { assertSuccess, listOf } from '../../core/http/reply';
import { ROWS_PER_STEP } from '../../core/lists/more-rows';
import { CalendarEventData, dayBeyond, EventDateRange, EventTab } from './calendar';
import { CalendarReply, EventService } from './event.service';

type Side = 'past' | 'future';
type Answer = { reply?: CalendarReply; error?: unknown };

/**
 * The events of one tab. The list begins with the days that the server chooses and grows by a
 * window of days on either side. Its range moves with what has arrived alone: a window that failed
 * is asked for again, so no day is missing and none stands twice.
 */
export class EventList {
  private readonly service = inject(EventService);
  private readonly failures = inject(Failures);
  private readonly destroyRef = inject(DestroyRef);
  private range?: EventDateRange;
  /** The sides that wait for a window. Each load begins a new record, and drops what an older one waits for. */
  private asked: Partial<Record<Side, boolean>> = {};

  /** The days that the server chose and those behind them, and the days before; nothing until it has answered. */
  private readonly events = signal<Record<Side, CalendarEventData[]> | undefined>(undefined);
  /** How many of them the page has got. */
  private readonly drawn = signal({ past: 0, future: 0 });
  private readonly state = signal<'idle' | 'loading' | 'failed'>('idle');

  private readonly earlier = computed(() => {
    const past = this.events()?.past ?? [];
    return past.slice(Math.max(0, past.length - this.drawn().past));
  });
  readonly rows = computed(() => [
    ...this.earlier(),
    ...(this.events()?.future.slice(0, this.drawn().future) ?? []),
  ]);
  /** The row where the list begins for who opens it: above it lie days gone by. */
  readonly firstRow = computed(() => this.earlier().length);
  readonly empty = computed(() => !!this.events() && !this.rows().length);
  /** The end of the list waits for more, or has waited in vain. */
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly refreshing = signal(false);

  constructor(readonly tab: EventTab) {}

  /** Loads the first days; those that stand stay until they are there. Answers with what went wrong. */
  async load(): Promise<unknown> {
    const asked = (this.asked = {});
    const isNew = !this.events();
    this.state.set(isNew ? 'loading' : 'idle');
    this.refreshing.set(true);
    const { reply, error } = await this.ask();
    if (asked !== this.asked) return undefined;
    this.refreshing.set(false);
    if (reply) {
      this.range = { pastDate: reply.start_date, futureDate: reply.last_date };
      this.events.set({ past: [], future: eventsOf(reply) });
      this.drawn.set({ past: 0, future: 0 });
      this.drawMore('future');
    }
    this.end(error, isNew);
    return error;
  }

  /** Draws more of what is here, or of the next days on which something happens. */
  async loadMore(side: Side = 'future'): Promise<void> {
    if (!this.range && this.failed()) await this.load();
    else if (!this.drawMore(side)) {
      await this.fetch(side);
      this.drawMore(side);
    }
  }

  /** Has the next days at hand. */
  async fetch(side: Side): Promise<void> {
    const { asked, range } = this;
    if (!range || asked[side]) return;
    asked[side] = true;
    if (side === 'future') this.state.set('loading');
    let error: unknown;
    // A summer may be longer than a window, and a list that has not grown seems to have ended.
    for (let windows = 0; windows < 4; windows++) {
      const answer = await this.ask({ search: side, date: dayBeyond(range, side) });
      if (asked !== this.asked) return;
      error = answer.error;
      if (!answer.reply || this.add(answer.reply, side, range)) break;
    }
    asked[side] = false;
    this.end(error, side === 'future');
  }

  /** Whether something happens on these days. */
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

  private drawMore(side: Side): boolean {
    const drawn = this.drawn()[side];
    const more = Math.min(this.events()?.[side].length ?? 0, drawn + ROWS_PER_STEP);
    this.drawn.update((both) => ({ ...both, [side]: more }));
    return more > drawn;
  }

  /** What fails at the end of the list shows there; a toast tells of the rest. */
  private end(error: unknown, isAtEnd: boolean): void {
    if (isAtEnd) this.state.set(error ? 'failed' : 'idle');
    if (error) this.failures[isAtEnd ? 'mention' : 'show'](error, { forbidden: 'stay' });
  }

  private ask(window?: { search: Side; date: string }): Promise<Answer> {
    const answer: Observable<Answer> = this.service.loadEvents(this.tab, window).pipe(
      map((reply) => ({ reply: assertSuccess(reply) })),
      takeUntilDestroyed(this.destroyRef),
    );
    return lastValueFrom(answer, { defaultValue: {} }).catch((error: unknown) => ({ error }));
  }
}

const eventsOf = (reply: CalendarReply) =>
  listOf('events')(reply)
    .map((one) => new CalendarEventData(one))
    .filter(({ data }) => data);
