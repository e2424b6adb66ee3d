/*
 * Checks that `loadPages` keeps its value and its page number in step through page turns, failures
 * and new parameters. `create` loads page 1 of monday. A test then turns pages, settles the newest
 * request with `answer`, and compares value and page together through `state`.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Failures } from '../loading/failures.service';
import { loadPages } from './load-pages';

describe('loadPages', () => {
  const create = async () => {
    const asked: { request: string; reply: Subject<string> }[] = [];
    const failures = { show: () => undefined, mention: () => undefined };
    TestBed.configureTestingModule({ providers: [{ provide: Failures, useValue: failures }] });
    const day = signal('monday');
    const stream = (chosen: string, page: number) => {
      const reply = new Subject<string>();
      asked.push({ request: `${chosen} ${page}`, reply });
      return reply;
    };
    const report = TestBed.runInInjectionContext(() => loadPages({ params: day, stream }));
    const answer = async (value?: string) => {
      // The resource sends its request in an effect, so before this tick `asked` lacks the new
      // entry.
      TestBed.tick();
      const { reply } = asked.at(-1)!;
      if (value) reply.next(value);
      else reply.error(new HttpErrorResponse({ status: 0 }));
      // The resource takes over a reply asynchronously, so the state must not be read before
      // loading has ended.
      await vi.waitFor(() => expect(report.isLoading()).toBe(false));
    };
    await answer('first');
    return { asked, day, report, answer, state: () => [report.value(), report.page()] };
  };

  it('keeps the old page until the next one arrives, and if the request fails', async () => {
    const { asked, report, answer, state } = await create();
    report.turnTo(2);
    expect(state()).toEqual(['first', 2]);
    await answer();
    // The failed turn sets the number back to the page of the value that is still shown.
    expect(state()).toEqual(['first', 1]);
    report.turnTo(2);
    await answer('second');
    expect(state()).toEqual(['second', 2]);
    report.reload();
    await answer('second again');
    expect(asked.map(({ request }) => request)).toEqual([1, 2, 2, 2].map((n) => `monday ${n}`));
  });

  it('starts at page 1 without old rows when the parameters change', async () => {
    const { asked, day, report, answer, state } = await create();
    report.turnTo(3);
    await answer('third');
    day.set('tuesday');
    TestBed.tick();
    expect(state()).toEqual([undefined, 1]);
    await answer();
    // Without an old value there is no page to go back to, so the number falls back to 1.
    expect(state()).toEqual([undefined, 1]);
    expect(asked.at(-1)?.request).toBe('tuesday 1');
  });

  it('shows the page that was tapped last', async () => {
    const { asked, report, answer, state } = await create();
    report.turnTo(2);
    // Starts the request for page 2, so that the next turn has one to cancel. It is `asked[1]`,
    // after the first load.
    TestBed.tick();
    report.turnTo(3);
    await answer('third');
    expect(asked[1].reply.observed).toBe(false);
    expect(state()).toEqual(['third', 3]);
  });
});
