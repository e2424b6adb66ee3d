import { HttpErrorResponse } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Failures } from './failures.service';
import { load } from './load';

describe('load', () => {
  const show = vi.fn();
  const mention = vi.fn();
  let replies: Subject<string>[];

  const create = () => {
    replies = [];
    show.mockClear();
    mention.mockClear();
    TestBed.configureTestingModule({
      providers: [{ provide: Failures, useValue: { show, mention } }],
    });
    const day = signal<string | undefined>(undefined);
    const stream = () => {
      replies.push(new Subject<string>());
      return replies.at(-1)!;
    };
    return {
      day,
      record: TestBed.runInInjectionContext(() => load({ params: day, stream, toast: 'a.b' })),
    };
  };
  const choose = (day: ReturnType<typeof create>['day'], value: string) => {
    day.set(value);
    TestBed.tick();
  };
  const fail = (reply: Subject<string>) => reply.error(new HttpErrorResponse({ status: 0 }));

  it('loads nothing without params, and ignores the reply for old ones', async () => {
    const { day, record } = create();
    TestBed.tick();
    expect(replies).toHaveLength(0);
    choose(day, 'monday');
    choose(day, 'tuesday');
    replies[0].next('of monday');
    replies[1].next('of tuesday');
    await vi.waitFor(() => expect(record.value()).toBe('of tuesday'));
    choose(day, 'friday');
    expect(record.value()).toBeUndefined();
  });

  it('keeps the old value during a reload, and also if the reload fails', async () => {
    const { day, record } = create();
    choose(day, 'monday');
    replies[0].next('first');
    await vi.waitFor(() => expect(record.value()).toBe('first'));

    record.reload();
    TestBed.tick();
    expect(record.value()).toBe('first');
    fail(replies[1]);
    await vi.waitFor(() => expect(record.isLoading()).toBe(false));
    expect([record.value(), record.error()]).toEqual(['first', undefined]);
    expect([show.mock.calls, mention.mock.calls]).toMatchObject([{ length: 1 }, []]);
    expect(record.outdated()).toBe(true);

    record.reload();
    TestBed.tick();
    expect(record.outdated()).toBe(false);
    replies[2].next('second');
    await vi.waitFor(() => expect(record.value()).toBe('second'));
    expect(record.outdated()).toBe(false);
  });

  it('sends the first request again if it is reloaded before the reply', async () => {
    const { day, record } = create();
    choose(day, 'monday');
    record.reload();
    TestBed.tick();
    replies[0].next('before the change');
    replies[1].next('after it');
    await vi.waitFor(() => expect(record.value()).toBe('after it'));
    expect(replies).toHaveLength(2);
  });

  it('sends one request if the params change and it is reloaded at the same time', async () => {
    const { day, record } = create();
    choose(day, 'monday');
    replies[0].next('of monday');
    await vi.waitFor(() => expect(record.value()).toBe('of monday'));
    day.set('tuesday');
    record.reload();
    TestBed.tick();
    expect(replies).toHaveLength(2);
  });

  it('shows no toast if a reload after sending fails', async () => {
    const { day, record } = create();
    choose(day, 'monday');
    replies[0].next('before');
    await vi.waitFor(() => expect(record.value()).toBe('before'));
    for (const afterSending of [true, false]) {
      record.reload({ afterSending });
      TestBed.tick();
      fail(replies.at(-1)!);
      await vi.waitFor(() => expect(record.outdated()).toBe(true));
      expect(show.mock.lastCall?.[1]).toHaveProperty('toast', afterSending ? null : 'a.b');
    }
  });

  it('has an error, and not the old value, if the request for new params fails', async () => {
    const { day, record } = create();
    choose(day, 'monday');
    replies[0].next('of monday');
    await vi.waitFor(() => expect(record.value()).toBe('of monday'));
    choose(day, 'tuesday');
    fail(replies[1]);
    await vi.waitFor(() => expect(record.error()).toBeTruthy());
    expect(record.value()).toBeUndefined();
    expect([show.mock.calls, mention.mock.calls]).toMatchObject([[], { length: 1 }]);

    record.reload();
    TestBed.tick();
    expect(record.error()).toBeUndefined();
  });
});
