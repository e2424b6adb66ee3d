/*
 * Drives a `PagedList` by hand through replies, failures and refreshes, and compares its signals
 * with the pages it has requested. `create` restarts the list, which requests page 1, so a test
 * can answer at once. The helpers settle only the newest request; tests of late or parallel
 * replies take the older subjects from `requests`. Replies arrive synchronously, and only the
 * promise of a refresh has to be awaited.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Failures } from '../loading/failures.service';
import { Page, PagedList } from './paged-list';

describe('PagedList', () => {
  interface Leave {
    id?: number | string;
    kind?: string;
    days?: number;
  }
  type Row = string | Leave;
  // In the order of sending, so an index is not a page number: a page that is requested twice has
  // two entries.
  let requests: { page: number; reply: Subject<Row[] | Page<Row>> }[];
  // Two ways to report a failure: the tests expect `show` when a refresh fails over loaded rows,
  // and `mention` when a page fails to load.
  const show = vi.fn();
  const mention = vi.fn();
  const load = (page: number) => {
    const reply = new Subject<Row[] | Page<Row>>();
    requests.push({ page, reply });
    return reply;
  };
  // The subject stays open after its value, so a page counts as loaded without waiting for
  // completion.
  const answer = (...rows: Row[]) => requests.at(-1)!.reply.next(rows);
  const answerPage = (page: Page<Row>) => requests.at(-1)!.reply.next(page);
  const fail = (status = 0) => requests.at(-1)!.reply.error(new HttpErrorResponse({ status }));
  const pages = () => requests.map(({ page }) => page);

  const create = (options?: ConstructorParameters<typeof PagedList<Row>>[1]) => {
    requests = [];
    show.mockClear();
    mention.mockClear();
    TestBed.configureTestingModule({
      providers: [{ provide: Failures, useValue: { show, mention } }],
    });
    const list = TestBed.runInInjectionContext(() => new PagedList(load, options));
    list.restart();
    return list;
  };

  it('requests a failed page again, then the next one', () => {
    const list = create();
    answer('a');
    list.loadMore();
    fail();
    expect(list.failed()).toBe(true);
    expect(mention).toHaveBeenCalledOnce();
    // The failed page 2 was not counted, so it is requested again before page 3.
    list.loadMore();
    answer('b');
    list.loadMore();
    expect(pages()).toEqual([1, 2, 2, 3]);
    expect(list.rows()).toEqual(['a', 'b']);
  });

  it('fails if the rows can not be read, and ignores empty entries', () => {
    // `idOf` throws for a row without `person`. The request itself succeeds, and the failure comes
    // from reading its rows.
    const list = create({ idOf: (row) => (row as { person: Leave }).person.id });
    answer({ id: 1 });
    expect([list.failed(), list.loading()]).toEqual([true, false]);
    list.loadMore();
    const row = { person: { id: 1 } } as Leave;
    // The null has to be dropped before `idOf` sees it, or this page would fail too.
    answer(null as unknown as Row, row);
    expect(list.rows()).toEqual([row]);
  });

  it('shows a record only once if it comes again with the next page', () => {
    const list = create();
    answer({ id: 8 }, { id: 7 });
    list.loadMore();
    // Row 7 comes again, as it does when a new record on the server pushes the others down by one.
    answer({ id: 7 }, { id: 6 });
    expect(list.rows()).toEqual([{ id: 8 }, { id: 7 }, { id: 6 }]);
  });

  it.each<{ rows: Row[] }>([{ rows: [{ id: 1 }] }, { rows: [{ kind: 'without an id' }] }])(
    'ends with the first page without new rows: $rows',
    ({ rows }) => {
      const list = create();
      answer(...rows);
      list.loadMore();
      // Cloned rows are equal but not identical, as in a real second reply, so a row without an id
      // can not be recognised by its reference.
      answer(...structuredClone(rows));
      expect([list.rows(), list.ended()]).toEqual([rows, true]);
    },
  );

  it('refreshes all loaded pages, so that the user keeps their place', () => {
    const list = create();
    answer('b');
    list.loadMore();
    answer('c');
    void list.refreshAll();
    // The first two entries are the original loads. The refresh has requested pages 1 and 2
    // together, so either may reply first.
    const [first, second] = requests.slice(2);
    second.reply.next(['b', 'c']);
    expect(list.rows()).toEqual(['b', 'c']);
    // Page 1 puts "a" in front, and "b", which now comes with both pages, stays only once.
    first.reply.next(['a', 'b']);
    expect(list.rows()).toEqual(['a', 'b', 'c']);
    list.loadMore();
    expect(pages()).toEqual([1, 2, 1, 2, 3]);
  });

  it('refreshes only ten pages of a very long list, and loads more after its end', () => {
    const list = create();
    const rows = (from: number, to: number) =>
      Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));
    // Loads rows 1 to 24, two per page. The last `loadMore()` leaves a request for page 13 open
    // when the refresh starts.
    for (let page = 1; page <= 12; page++) {
      answer(...rows(page * 2 - 1, page * 2));
      list.loadMore();
    }
    void list.refreshAll();
    // On the server, row 5 was deleted, and row 23 has moved to the top.
    const newest = [{ id: 23 }, ...rows(1, 4), ...rows(6, 20)];
    requests.slice(-10).forEach(({ reply }, index) => {
      reply.next(newest.slice(index * 2, index * 2 + 2));
    });
    // The ten new pages replace rows 1 to 20, so row 5 disappears. Of the older rows behind them,
    // 21, 22 and 24 stay, while 23 is already at the top.
    const all = [...newest, { id: 21 }, { id: 22 }, { id: 24 }];
    expect(list.loaded()).toEqual(all);
    list.loadMore();
    // 23 rows fill eleven pages and half of the twelfth, so page 12 is next. It repeats row 24 and
    // adds row 25.
    expect(pages().at(-1)).toBe(12);
    answer({ id: 24 }, { id: 25 });
    expect(list.loaded()).toEqual([...all, { id: 25 }]);

    void list.refreshAll();
    // All ten pages bring the same two rows, so the list has become short and none of the older
    // rows may stay behind them.
    requests.slice(-10).forEach(({ reply }) => reply.next(rows(1, 2)));
    expect(list.loaded()).toEqual(rows(1, 2));
  });

  it('keeps the same array if an endless list gets no new rows', () => {
    const list = create({ endless: true });
    answer({ id: 1 });
    const rows = list.rows();
    list.loadMore();
    answer({ id: 1 });
    // A signal that is set to the identical array notifies none of its readers, so the rows are
    // not drawn again.
    expect([list.rows() === rows, list.ended()]).toEqual([true, false]);
  });

  it('requests the empty page of an endless list again', () => {
    const list = create({ endless: true });
    answer({ id: 1 });
    list.loadMore();
    answer();
    list.loadMore();
    // New rows would appear on page 2, so going on to page 3 would miss them.
    expect(pages()).toEqual([1, 2, 2]);
  });

  it('replaces the row with the same `idOf`', () => {
    // Both rows have the id 1, and only the kind tells them apart. Joining the parts as text also
    // lets the id "1" match 1.
    const list = create({ idOf: (row) => (row as Leave).kind + String((row as Leave).id) });
    answer({ id: 1, kind: 'leave' }, { id: 1, kind: 'absence' });
    list.replace({ id: '1', kind: 'absence', days: 3 });
    expect(list.rows()).toEqual([
      { id: 1, kind: 'leave' },
      { id: '1', kind: 'absence', days: 3 },
    ]);
  });

  it('loads the last page again after a row was removed, until it arrives', () => {
    const list = create();
    answer({ id: 1 }, { id: 2 });
    list.loadMore();
    answer({ id: 3 }, { id: 4 });
    list.loadMore();
    // On the server the later rows move up by one, so page 2 now holds 4 and 5. Going on with page
    // 3 would skip row 5.
    list.remove({ id: 1 });
    fail();
    // A toast would read as if the deletion had failed.
    expect(mention).toHaveBeenCalledWith(expect.anything(), { toast: null, refused: null });
    list.loadMore();
    answer({ id: 4 }, { id: 5 });
    list.loadMore();
    answer({ id: 6 });
    expect(pages()).toEqual([1, 2, 3, 2, 2, 3]);
    expect(list.rows()).toEqual([2, 3, 4, 5, 6].map((id) => ({ id })));
  });

  it('does not end if a row was added and another one removed', () => {
    const list = create();
    answer({ id: 1 }, { id: 2 });
    list.loadMore();
    answer({ id: 3 }, { id: 4 });
    list.remove({ id: 1 });
    // Page 2 brings no new rows, which would end the list after `loadMore()`. After a removal it
    // proves nothing, because an added row may have filled the gap.
    answer({ id: 3 }, { id: 4 });
    expect(list.ended()).toBe(false);
  });

  it('does not show a removed row again after a refresh in flight', () => {
    const list = create();
    answer({ id: 1 }, { id: 2 });
    void list.refresh();
    // The refresh was sent before the removal, so its reply still contains row 1 and has to be
    // ignored.
    const [, late] = requests;
    list.remove({ id: 1 });
    late.reply.next([{ id: 1 }, { id: 2 }]);
    answer({ id: 2 });
    expect(list.rows()).toEqual([{ id: 2 }]);
  });

  it('requests one page at a time', () => {
    const list = create();
    // Page 1 is still on its way, so this call sends nothing.
    list.loadMore();
    answer('a');
    list.loadMore();
    list.loadMore();
    expect(pages()).toEqual([1, 2]);
  });

  it('ignores a late reply after a restart', () => {
    const list = create();
    const [older] = requests;
    list.restart();
    answer('new');
    older.reply.next(['old']);
    expect(list.rows()).toEqual(['new']);
  });

  it('restarts at the first page, and requests it again after a failure', () => {
    const list = create();
    answer('a');
    list.restart();
    fail();
    // Page 1 had loaded before the restart, but the restart resets the count, so page 1 is
    // requested again and not page 2.
    list.loadMore();
    expect(pages()).toEqual([1, 1, 1]);
  });

  it('ends at an empty page, and is empty if this is the first page', () => {
    const list = create();
    // Before the first reply the list is not known to be empty, so the text for an empty list must
    // not appear yet.
    expect(list.empty()).toBe(false);
    answer();
    expect([list.empty(), list.ended()]).toEqual([true, true]);
    list.loadMore();
    expect(pages()).toEqual([1]);
  });

  it('ends with the page that has `isLast`', () => {
    const list = create();
    // `isLast` tells the end in advance, which saves the request for an empty page after it.
    answerPage({ rows: ['a'], isLast: false });
    expect(list.ended()).toBe(false);
    list.loadMore();
    answerPage({ rows: ['b'], isLast: true });
    expect(list.ended()).toBe(true);
  });

  it('ends when it has `total` rows', () => {
    const list = create();
    answerPage({ rows: ['a'], total: 2 });
    expect(list.ended()).toBe(false);
    list.loadMore();
    answerPage({ rows: ['b'], total: 2 });
    expect(list.ended()).toBe(true);
  });

  it('requests more rows although an endless list is empty', () => {
    const list = create({ endless: true });
    answer();
    expect([list.empty(), list.ended()]).toEqual([true, false]);
    list.loadMore();
    expect(pages()).toEqual([1, 2]);
  });

  it('keeps its rows during a refresh, and if the refresh fails', async () => {
    const list = create();
    answer('a');
    list.loadMore();
    answer('b');

    const failing = list.refresh();
    // Sends nothing while the refresh runs.
    list.loadMore();
    expect(pages()).toEqual([1, 2, 1]);
    fail();
    await failing;
    expect([list.rows(), list.failed()]).toEqual([['a', 'b'], false]);
    expect(show).toHaveBeenCalledOnce();
    list.loadMore();
    // The failed refresh has not changed the position: two pages are loaded, so page 3 follows.
    expect(pages().at(-1)).toBe(3);
    expect(list.outdated()).toBe(true);

    void list.refresh();
    // `outdated` is cleared when the new refresh starts, not when its reply arrives.
    expect([list.loading(), list.outdated()]).toEqual([false, false]);
    answer('c');
    list.loadMore();
    // `refresh()` leaves only the new first page, unlike `refreshAll()`, so page 2 is next.
    expect([list.rows(), pages().at(-1)]).toEqual([['c'], 2]);
  });

  it('hides the reason for a failed refresh after sending, but not before the first reply', async () => {
    const list = create({ toast: 'a.b' });
    // Page 1 has not arrived yet, so there are no rows to fall back on, and the failure is
    // reported with the list's own toast.
    const refreshed = list.refreshAll({ afterSending: true });
    fail();
    await refreshed;
    expect(mention.mock.lastCall?.[1]).toEqual({ toast: 'a.b' });

    list.loadMore();
    // Even an empty reply counts as the first one. From here on, a failed refresh after sending
    // stays silent.
    answer();
    const repeated = list.refreshAll({ afterSending: true });
    fail();
    await repeated;
    expect(show.mock.lastCall?.[1]).toMatchObject({ toast: null, refused: null });
  });

  it('shows many rows in steps, without further requests', () => {
    const list = create();
    answerPage({ rows: Array.from({ length: 100 }, (_, id) => ({ id })), isLast: true });
    // The last page has arrived, but 70 rows are still hidden, so the list has not ended. Three
    // more steps show 60, 90 and then 100 rows.
    expect([list.rows().length, list.ended()]).toEqual([30, false]);
    for (let i = 0; i < 3; i++) list.loadMore();
    expect([list.rows().length, list.ended(), pages()]).toEqual([100, true, [1]]);
  });

  it('cancels its request when the page closes', () => {
    // Called only to set up the providers and clear `requests`. The list under test belongs to the
    // injector that is destroyed below.
    create();
    const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    const list = page.runInContext(() => new PagedList(load));
    list.restart();
    page.destroy();
    expect(requests.at(-1)!.reply.observed).toBe(false);
  });
});
