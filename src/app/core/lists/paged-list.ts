import { computed, DestroyRef, inject, signal } from '@angular/core';
import { defer, finalize, first, forkJoin, Observable, Subscription, tap } from 'rxjs';
import { FailureRules, Failures, ReloadOptions, withoutToast } from '../loading/failures.service';
import { ROWS_PER_STEP } from './more-rows';

/** The highest number of pages that `refreshAll` loads. */
const MAX_REFRESHED_PAGES = 10;

interface Options<Row> extends FailureRules {
  /** What identifies a row. Default: its `id`, or all its values if it has none. */
  idOf?: (row: Row) => string | number | undefined;
  /** Never ends: requests more rows each time the user reaches the end, because new rows may appear there. */
  endless?: boolean;
}

/**
 * The reply of a server that tells whether more pages follow. Without this, the list ends with the first page
 * that brings no new rows.
 */
export interface Page<Row> {
  rows: Row[];
  isLast?: boolean;
  /** The number of rows on all pages. */
  total?: number | null;
}

/**
 * For servers that send the number of pages: `{ rows, isLast: isLastPage(page, reply.total_pages) }`. They
 * may omit the number if there is only one page.
 */
export const isLastPage = (page: number, count?: number): boolean | undefined =>
  count ? page >= count : page === 1 || undefined;

/**
 * For a list that the server sends in pages, from page 1. Loads the next page as the user scrolls. A field of
 * the page component, which then calls `books.restart()`:
 *
 *     readonly books = new PagedList((page) => this.service.loadBooks(page));
 *
 *     @for (book of books.rows(); track book.id) { … }
 *     <list-end [list]="books" />
 *
 * If a request fails, `<list-end>` lets the user repeat it.
 */
export class PagedList<Row> {
  private readonly failures = inject(Failures);
  private readonly state = signal<'new' | 'loading' | 'idle' | 'failed' | 'ended'>('new');
  private readonly refreshFailed = signal(false);
  private readonly loadedRows = signal<Row[]>([]);
  /** The number of the last page that has arrived. */
  private lastPage = 0;
  /** A row was deleted since then. On the server, another row has moved up to the end of this page. */
  private isLastPageStale = false;
  private request?: Subscription;
  private isRestarting = false;

  private readonly visibleCount = signal(ROWS_PER_STEP);

  /** All rows that have arrived. */
  readonly loaded = this.loadedRows.asReadonly();
  /** The rows to show. A server may send thousands at once, so more of them show as the user scrolls. */
  readonly rows = computed(() => this.loaded().slice(0, this.visibleCount()));
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly ended = computed(
    () => this.state() === 'ended' && this.loaded().length <= this.visibleCount(),
  );
  /** The server has replied, and the list has no rows. */
  readonly empty = computed(
    () => !this.rows().length && (this.state() === 'idle' || this.state() === 'ended'),
  );

  /** The rows are stale, because a refresh has failed. False while they are loading again. */
  readonly outdated = this.refreshFailed.asReadonly();

  constructor(
    private readonly load: (page: number) => Observable<Row[] | Page<Row>>,
    private readonly options: Options<Row> = {},
  ) {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
  }

  /** Removes all rows and loads the first page. */
  restart(): void {
    this.loadedRows.set([]);
    this.visibleCount.set(ROWS_PER_STEP);
    this.lastPage = 0;
    this.isLastPageStale = false;
    this.state.set('loading');
    void this.loadPages(1);
  }

  /** Loads the list again from the first page. The old rows stay until the reply, and if the request fails. */
  refresh(options?: ReloadOptions): Promise<void> {
    return this.refreshPages(1, options);
  }

  /**
   * Loads all pages again that are in the list, so that the user keeps their place. In a very long list, the
   * rows after the tenth page stay as they are.
   */
  refreshAll(options?: ReloadOptions): Promise<void> {
    return this.refreshPages(Math.min(this.lastPage || 1, MAX_REFRESHED_PAGES), options);
  }

  /** Shows more rows. If all are visible, loads the next page, or again the page that has failed. */
  loadMore(): void {
    if (this.loaded().length > this.visibleCount())
      return this.visibleCount.update((count) => count + ROWS_PER_STEP);
    if (this.ended() || this.isRequesting()) return;
    this.state.set('loading');
    if (this.isLastPageStale) void this.loadPages(this.lastPage, 1, { afterSending: true });
    else void this.loadPages(this.lastPage + 1);
  }

  /** Replaces a row by its new state. */
  replace(row: Row): void {
    const id = this.idOf(row);
    this.loadedRows.update((rows) => rows.map((old) => (this.idOf(old) === id ? row : old)));
  }

  /**
   * Removes a row that was deleted on the server. The next rows have moved up there, so the last page is
   * loaded again.
   */
  remove(row: Row): void {
    const id = this.idOf(row);
    const others = this.loaded().filter((other) => this.idOf(other) !== id);
    if (others.length === this.loaded().length) return;
    this.loadedRows.set(others);
    this.isLastPageStale = true;
    // The reply to a request in flight may still contain the row.
    if (this.isRequesting() && this.isRestarting) void this.loadPages(1, 1, { afterSending: true });
    else {
      this.request?.unsubscribe();
      this.loadMore();
    }
  }

  private refreshPages(pages: number, options?: ReloadOptions): Promise<void> {
    const hasContent = this.rows().length || this.empty();
    if (!hasContent) this.state.set('loading');
    else if (this.loading() || this.failed()) this.state.set('idle');
    return this.loadPages(1, pages, options);
  }

  private isRequesting(): boolean {
    return this.request?.closed === false;
  }

  private loadPages(page: number, count = 1, { afterSending }: ReloadOptions = {}): Promise<void> {
    this.request?.unsubscribe();
    this.isRestarting = page === 1;
    if (page === 1) this.refreshFailed.set(false);
    const oldRows = this.loaded();
    return new Promise((resolve) => {
      const pages = Array.from({ length: count }, (_, index) => page + index);
      this.request = forkJoin(pages.map((number) => defer(() => this.load(number)).pipe(first())))
        .pipe(
          // An error in `addPage` must count as a failed request. Otherwise the list would load for ever.
          tap((replies) => replies.forEach((newest, index) => this.addPage(newest, pages[index]))),
          tap(() => count === MAX_REFRESHED_PAGES && this.keepLaterRows(oldRows)),
          finalize(resolve),
        )
        .subscribe({
          error: (error: unknown) => {
            // Before the first reply, the page shows nothing that could be stale. The toast says why.
            const rules = afterSending && this.lastPage ? withoutToast(this.options) : this.options;
            if (this.loading()) this.state.set('failed');
            if (this.failed()) this.failures.mention(error, rules);
            else {
              this.failures.show(error, rules);
              this.refreshFailed.set(true);
            }
          },
        });
    });
  }

  private addPage(reply: Row[] | Page<Row>, page: number): void {
    const {
      rows: newest,
      isLast,
      total,
    }: Page<Row> = Array.isArray(reply) ? { rows: reply } : reply;
    const rows = page === 1 ? [] : this.loaded();
    // If a record was added on the server, the last row of a page comes again with the next page.
    const known = new Set(rows.map((row) => this.idOf(row)));
    const added = newest.filter((row) => row != null && !known.has(this.idOf(row)));
    const mayHaveMore = added.length > 0 || (this.isLastPageStale && newest.length > 0);
    // Without new rows, keep the same array. Otherwise `<list-end>` would request the next page at once.
    if (page === 1 || mayHaveMore) this.loadedRows.set([...rows, ...added]);
    // In an endless list, new rows appear on the page that is empty now. Request this page again.
    if (page === 1 || newest.length) this.lastPage = page;
    this.isLastPageStale = false;
    const isComplete = total == null ? !mayHaveMore : this.loaded().length >= total;
    this.state.set(!this.options.endless && (isLast ?? isComplete) ? 'ended' : 'idle');
  }

  /** Keeps the old rows after the refreshed pages. */
  private keepLaterRows(oldRows: Row[]): void {
    // The list has become shorter than the refreshed pages.
    if (this.state() === 'ended' || this.lastPage < MAX_REFRESHED_PAGES) return;
    const newest = this.loaded();
    const ids = newest.map((row) => this.idOf(row));
    const lastRefreshed = oldRows.findIndex((row) => this.idOf(row) === ids.at(-1));
    if (lastRefreshed < 0) return;
    const known = new Set(ids);
    const rest = oldRows.slice(lastRefreshed + 1).filter((row) => !known.has(this.idOf(row)));
    this.loadedRows.set([...newest, ...rest]);
    // If rows were deleted, the last page is no longer complete. Load it again next.
    this.lastPage = Math.floor((this.loaded().length / newest.length) * MAX_REFRESHED_PAGES);
  }

  /** A text, because one reply may contain the id as a number, and another one as a text. */
  private idOf(row: Row): string {
    const id = this.options.idOf?.(row) ?? (row as { id?: string | number }).id;
    return String(id ?? JSON.stringify(row));
  }
}
