import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Observable, Subject } from 'rxjs';
import { dayjs } from '../../core/dates/dates';
import { Failures } from '../../core/loading/failures.service';
import { EventList } from './event-list';
import { CalendarReply, EventService } from './event.service';

describe('EventList', () => {
  const DAYS = 10;
  /** What the server waits to answer: one event for each day of the window asked for. */
  let waiting: { reply: Subject<CalendarReply>; answer: CalendarReply }[];

  const loadEvents = (
    _: string,
    window = { search: 'future', date: '2024-3-5' },
  ): Observable<CalendarReply> => {
    const asked = dayjs(window.date);
    const first = window.search === 'past' ? asked.subtract(DAYS - 1, 'days') : asked;
    const days = Array.from({ length: DAYS }, (_, i) => first.add(i, 'days').format('YYYY-MM-DD'));
    const answer = {
      success: true,
      start_date: days[0],
      last_date: days.at(-1)!,
      events: days.map((date) => ({ date, data: {} })),
    };
    const reply = new Subject<CalendarReply>();
    waiting.push({ reply, answer });
    return reply;
  };

  const succeed = ({ reply, answer } = waiting.shift()!) => {
    reply.next(answer);
    reply.complete();
  };
  const create = () => {
    waiting = [];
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

  it('has every day once, however often windows fail on the way', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    for (let round = 0; round < 12; round++) {
      const more = [list.loadMore('past'), list.loadMore('future')];
      const [past, future] = waiting.splice(0);
      if (round % 3) succeed(future);
      else future.reply.error(new HttpErrorResponse({ status: round % 2 ? 500 : 0 }));
      if (round % 4) succeed(past);
      else past.reply.next({ ...past.answer, success: false });
      await Promise.all(more);
    }
    // 9 windows back, 8 forward and the first one.
    expect(days(list)).toEqual(daysFrom('2023-12-06', 18 * DAYS));
  });

  it('asks for one window on each side at a time', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    void list.loadMore('past');
    void list.loadMore('past');
    void list.loadMore('future');
    expect(waiting).toHaveLength(2);
  });

  it('keeps the days that stand until a reload has arrived, and drops what continued them', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    const more = [list.loadMore('past'), list.load()];
    expect(days(list)).toHaveLength(DAYS);
    const [past, reload] = waiting.splice(0);
    succeed(reload);
    await more[1];
    succeed(past);
    await more[0];
    expect(days(list)).toEqual(daysFrom('2024-03-05', DAYS));
  });

  it('says at its end that later days did not come, and begins with those that the server chose', async () => {
    const list = create();
    const first = list.load();
    succeed();
    await first;
    const more = [list.loadMore('past'), list.loadMore()];
    const [past, future] = waiting.splice(0);
    succeed(past);
    future.reply.error(new HttpErrorResponse({ status: 403 }));
    await Promise.all(more);
    expect([list.failed(), list.rows()[list.firstRow()].date]).toEqual([true, '2024-03-05']);
    void list.loadMore();
    expect([list.failed(), waiting.length]).toEqual([false, 1]);
  });

  it('hands thousands of events out bit by bit, on both sides', async () => {
    const list = create();
    const answerWithMany = () => {
      const [{ answer }] = waiting;
      answer.events = Array.from({ length: 1000 }, () => answer.events![0]);
      succeed();
    };
    const first = list.load();
    answerWithMany();
    await first;
    const past = list.loadMore('past');
    answerWithMany();
    await past;
    const before = list.rows().length;
    for (const side of ['past', 'future'] as const) await list.loadMore(side);
    const after = list.rows().length;
    expect(waiting).toEqual([]);
    expect(before).toBeGreaterThan(50);
    expect(after).toBeGreaterThan(before);
    expect(after).toBeLessThan(500);
  });
});
