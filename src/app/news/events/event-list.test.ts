import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Observable, Subject } from 'rxjs';
import { dayjs } from '../../core/dates/dates';
import { Failures } from '../../core/loading/failures.service';
import { EventList } from './event-list';
import { CalendarReply, EventService } from './event.service';

describe('EventList', () => {
  const DAYS = 10;
  /** The requests in flight. Their replies have one event for each day of the requested period. */
  let requests: { subject: Subject<CalendarReply>; reply: CalendarReply }[];

  const loadEvents = (
    _: string,
    period = { search: 'future', date: '2024-3-5' },
  ): Observable<CalendarReply> => {
    const date = dayjs(period.date);
    const first = period.search === 'past' ? date.subtract(DAYS - 1, 'days') : date;
    const days = Array.from({ length: DAYS }, (_, i) => first.add(i, 'days').format('YYYY-MM-DD'));
    const reply = {
      success: true,
      start_date: days[0],
      last_date: days.at(-1)!,
      events: days.map((date) => ({ date, data: {} })),
    };
    const subject = new Subject<CalendarReply>();
    requests.push({ subject, reply });
    return subject;
  };

  const succeed = ({ subject, reply } = requests.shift()!) => {
    subject.next(reply);
    subject.complete();
  };
  const create = () => {
    requests = [];
    TestBed.configureTestingModule({
      providers: [
        { provide: EventService, useValue: { loadEvents } },
        { provide: Failures, useValue: { show: () => {}, mention: () => {} } },
      ],
    });
    return TestBed.runInInjectionContext(() => new EventList('all'));
  };
  const days = (list: EventList) => list.rows().map(({ date }) => date);
  const daysFrom = (first: string, length: number) =>
    Array.from({ length }, (_, i) => dayjs(first).add(i, 'days').format('YYYY-MM-DD'));

  it('has each day once, even if some requests fail', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    for (let round = 0; round < 12; round++) {
      const more = [list.loadMore('past'), list.loadMore('future')];
      const [past, future] = requests.splice(0);
      if (round % 3) succeed(future);
      else future.subject.error(new HttpErrorResponse({ status: round % 2 ? 500 : 0 }));
      if (round % 4) succeed(past);
      else past.subject.next({ ...past.reply, success: false });
      await Promise.all(more);
    }
    // 9 earlier periods, the first one and 8 later ones.
    expect(days(list)).toEqual(daysFrom('2023-12-06', 18 * DAYS));
  });

  it('sends only one request at a time for each side', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    void list.loadMore('past');
    void list.loadMore('past');
    void list.loadMore('future');
    expect(requests).toHaveLength(2);
  });

  it('keeps the old days until a reload has arrived, and ignores late replies for days before and after them', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    const more = [list.loadMore('past'), list.load(), list.loadMore('future')];
    expect(days(list)).toHaveLength(DAYS);
    const [past, reload, future] = requests.splice(0);
    succeed(reload);
    await more[1];
    succeed(past);
    succeed(future);
    await Promise.all(more);
    expect(days(list)).toEqual(daysFrom('2024-03-05', DAYS));
    expect(list.loading()).toBe(false);
  });

  it('keeps the same array if the next days have no events, so that the page requests no more', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    const rows = list.rows();
    const more = list.loadMore();
    while (requests.length) {
      requests[0].reply.events = [];
      succeed();
      await new Promise((resolve) => setTimeout(resolve));
    }
    await more;
    expect(list.rows()).toBe(rows);
  });

  it('says at its end that later days failed to load, and starts with the days that the server chose', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    const more = [list.loadMore('past'), list.loadMore()];
    const [past, future] = requests.splice(0);
    succeed(past);
    future.subject.error(new HttpErrorResponse({ status: 403 }));
    await Promise.all(more);
    expect([list.failed(), list.rows()[list.firstRow()].date]).toEqual([true, '2024-03-05']);
    void list.loadMore();
    expect([list.failed(), requests.length]).toEqual([false, 1]);
  });

  it('shows thousands of events in small steps, on both sides', async () => {
    const list = create();
    const succeedWithMany = () => {
      const [{ reply }] = requests;
      reply.events = Array.from({ length: 1000 }, () => reply.events![0]);
      succeed();
    };
    const first = list.load();
    succeedWithMany();
    await first;
    const past = list.loadMore('past');
    succeedWithMany();
    await past;
    const before = list.rows().length;
    for (const side of ['past', 'future'] as const) await list.loadMore(side);
    const after = list.rows().length;
    expect(requests).toEqual([]);
    expect(before).toBeGreaterThan(50);
    expect(after).toBeGreaterThan(before);
    expect(after).toBeLessThan(500);
  });
});
