import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { lastValueFrom, map } from 'rxjs';
import { Failures } from '../../core/http/failures.service';
import { assertSuccess } from '../../core/http/reply';
import { CalendarEventData, dayBeyond, EventDateRange, EventTab } from './calendar';
import { CalendarReply, EventService } from './event.service';

type Side = 'past' | 'future';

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

  /** Absent until the first days have arrived. */
  readonly events = signal<CalendarEventData[] | undefined>(undefined);
  readonly loading = signal(false);
  /** There is nothing to show, as the first days could not be loaded. */
  readonly failed = signal(false);

  constructor(readonly tab: EventTab) {}

  /** Loads the first days. Those that stand stay until the reply is there. */
  async load(): Promise<void> {
    this.failed.set(false);
    this.loading.set(true);
    const asked = (this.asked = {});
    const reply = await this.request();
    if (asked !== this.asked) return;
    this.loading.set(false);
    this.failed.set(!reply && !this.events());
    if (!reply) return;
    this.asked = {};
    this.range = { pastDate: reply.start_date, futureDate: reply.last_date };
    this.events.set(eventsOf(reply));
  }

  /** Whether that is all for now: false after days on which nothing happens. */
  async loadMore(side: Side): Promise<boolean> {
    const { asked, range } = this;
    if (!range || asked[side]) return true;
    asked[side] = true;
    const reply = await this.request({ search: side, date: dayBeyond(range, side) });
    asked[side] = false;
    if (!reply || asked !== this.asked) return true;
    if (side === 'past') range.pastDate = reply.start_date;
    else range.futureDate = reply.last_date;
    this.events.update((events = []) =>
      side === 'past' ? [...eventsOf(reply), ...events] : [...events, ...eventsOf(reply)],
    );
    return reply.events.length > 0;
  }

  /** Nothing comes of a request that failed, but the user is told: by the page where nothing stands yet. */
  private request(window?: { search: Side; date: string }): Promise<CalendarReply | undefined> {
    return lastValueFrom(
      this.service
        .loadEvents(this.tab, window)
        .pipe(map(assertSuccess), takeUntilDestroyed(this.destroyRef)),
      { defaultValue: undefined },
    ).catch((error: unknown) => {
      if (this.events()) this.failures.show(error);
      else this.failures.mention(error);
      return undefined;
    });
  }
}

const eventsOf = (reply: CalendarReply) => reply.events.map((one) => new CalendarEventData(one));
