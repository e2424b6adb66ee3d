import { computed, DestroyRef, inject, signal } from '@angular/core';
import { defer, finalize, first, forkJoin, Observable, Subscription, tap } from 'rxjs';
import { FailureRules, Failures, ReloadOptions, withoutToast } from '../loading/failures.service';
import { AT_ONCE } from './more-rows';

/** Pages that are asked for side by side. */
const MOST_AT_ONCE = 10;

interface Options<Row> extends FailureRules {
  /** What tells a row from the others: its `id`, or all that it holds, unless you say otherwise. */
  idOf?: (row: Row) => string | number | undefined;
  /** Asks for more whenever the user comes back to its end: the newest rows may stand there. */
  endless?: boolean;
}

/** A page for which the server tells whether more follow. Without that, the first one that brings nothing new is the last. */
export interface Page<Row> {
  rows: Row[];
  isLast?: boolean;
  /** How many rows all pages have. */
  total?: number | null;
}

/** For servers that count their pages, and say nothing of it where there is only one. */
export const isLastPage = (page: number, count?: number): boolean | undefined =>
  count ? page >= count : page === 1 || undefined;

/**
 * A list that the server hands out in pages, counted from 1. A page counts when it has arrived; one
 * that failed is asked for again, one request runs at a time, and a reply of an older load is dropped.
 * Make it where a page's fields are made, call `restart()`, and show its end with `<list-end>`.
 */
export class PagedList<Row> {
  private readonly failures = inject(Failures);
  private readonly state = signal<'new' | 'loading' | 'idle' | 'failed' | 'ended'>('new');
  private readonly renewalFailed = signal(false);
  private readonly loadedRows = signal<Row[]>([]);
  /** The last page that has arrived. */
  private lastPage = 0;
  /** A row is gone since then: the last page now ends with one that nobody has seen. */
  private movedUp = false;
  private request?: Subscription;
  private asksAnew = false;

  private readonly drawn = signal(AT_ONCE);

  /** All that has arrived. */
  readonly loaded = this.loadedRows.asReadonly();
  /** What the page draws of it: a server may send thousands at once, and more come as the user scrolls. */
  readonly rows = computed(() => this.loaded().slice(0, this.drawn()));
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly ended = computed(() => this.state() === 'ended' && this.loaded().length <= this.drawn());
  /** The server has answered, and there is nothing. */
  readonly empty = computed(
    () => !this.rows().length && (this.state() === 'idle' || this.state() === 'ended'),
  );

  /** The rows stand, but could not be renewed; false while they are asked for again. */
  readonly outdated = this.renewalFailed.asReadonly();

  constructor(
    private readonly load: (page: number) => Observable<Row[] | Page<Row>>,
    private readonly options: Options<Row> = {},
  ) {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
  }

  /** Starts anew: nothing of the old list stays. */
  restart(): void {
    this.loadedRows.set([]);
    this.drawn.set(AT_ONCE);
    this.lastPage = 0;
    this.movedUp = false;
    this.state.set('loading');
    void this.ask(1);
  }

  /** Starts anew behind the rows that stand; they stay until the first page is there, and when it fails. */
  refresh(options?: ReloadOptions): Promise<void> {
    return this.renew(1, options);
  }

  /**
   * The same for all pages that are here: who comes back to the list finds his place. Of a very long
   * list, the rest stays as it was.
   */
  refreshAll(options?: ReloadOptions): Promise<void> {
    return this.renew(Math.min(this.lastPage || 1, MOST_AT_ONCE), options);
  }

  /** Draws more of what is here, asks for the next page, or again for the one that failed. */
  loadMore(): void {
    if (this.loaded().length > this.drawn()) return this.drawn.update((count) => count + AT_ONCE);
    if (this.ended() || this.isAsking()) return;
    this.state.set('loading');
    void this.ask(this.movedUp ? this.lastPage : this.lastPage + 1);
  }

  /** Shows the new state of a row in its place. */
  replace(row: Row): void {
    const id = this.idOf(row);
    this.loadedRows.update((rows) => rows.map((old) => (this.idOf(old) === id ? row : old)));
  }

  /**
   * Takes out a row that the server has deleted. What follows has moved up there, so the last page is
   * asked for again.
   */
  remove(row: Row): void {
    const id = this.idOf(row);
    const others = this.loaded().filter((other) => this.idOf(other) !== id);
    if (others.length === this.loaded().length) return;
    this.loadedRows.set(others);
    this.movedUp = true;
    // What is under way may not know yet that the row is gone.
    if (this.isAsking() && this.asksAnew) void this.ask(1);
    else {
      this.request?.unsubscribe();
      this.loadMore();
    }
  }

  private renew(pages: number, options?: ReloadOptions): Promise<void> {
    const standing = this.rows().length || this.empty();
    if (!standing) this.state.set('loading');
    else if (this.loading()) this.state.set('idle');
    return this.ask(1, pages, options);
  }

  private isAsking(): boolean {
    return this.request?.closed === false;
  }

  private ask(page: number, count = 1, { afterSending }: ReloadOptions = {}): Promise<void> {
    this.request?.unsubscribe();
    this.asksAnew = page === 1;
    if (page === 1) this.renewalFailed.set(false);
    const former = this.loaded();
    return new Promise((resolve) => {
      const pages = Array.from({ length: count }, (_, index) => page + index);
      this.request = forkJoin(pages.map((one) => defer(() => this.load(one)).pipe(first())))
        .pipe(
          // Rows that can't be read are a failure like any other, or the list would load for ever.
          tap((replies) => replies.forEach((newest, index) => this.take(newest, pages[index]))),
          tap(() => count === MOST_AT_ONCE && this.keepRest(former)),
          finalize(resolve),
        )
        .subscribe({
          error: (error: unknown) => {
            if (this.loading()) this.state.set('failed');
            if (this.failed()) this.failures.mention(error, this.options);
            else {
              const rules = afterSending ? withoutToast(this.options) : this.options;
              this.failures.show(error, rules);
              this.renewalFailed.set(true);
            }
          },
        });
    });
  }

  private take(reply: Row[] | Page<Row>, page: number): void {
    const {
      rows: newest,
      isLast,
      total,
    }: Page<Row> = Array.isArray(reply) ? { rows: reply } : reply;
    const rows = page === 1 ? [] : this.loaded();
    // A record that was added meanwhile moves the others on: the last of one page comes again with the next.
    const known = new Set(rows.map((row) => this.idOf(row)));
    const added = newest.filter((row) => row != null && !known.has(this.idOf(row)));
    const goesOn = added.length > 0 || (this.movedUp && newest.length > 0);
    // Where nothing came, the rows stay the same ones, and `<list-end>` waits for the user.
    if (page === 1 || goesOn) this.loadedRows.set([...rows, ...added]);
    // What comes to a list that never ends comes to the page that was empty.
    if (page === 1 || newest.length) this.lastPage = page;
    this.movedUp = false;
    const isWhole = total == null ? !goesOn : this.loaded().length >= total;
    this.state.set(!this.options.endless && (isLast ?? isWhole) ? 'ended' : 'idle');
  }

  /** What followed the last row that was renewed. */
  private keepRest(former: Row[]): void {
    // A list that has become short ends where the newest pages do.
    if (this.state() === 'ended' || this.lastPage < MOST_AT_ONCE) return;
    const newest = this.loaded();
    const ids = newest.map((row) => this.idOf(row));
    const joint = former.findIndex((row) => this.idOf(row) === ids.at(-1));
    if (joint < 0) return;
    const known = new Set(ids);
    const rest = former.slice(joint + 1).filter((row) => !known.has(this.idOf(row)));
    this.loadedRows.set([...newest, ...rest]);
    // Where rows are gone, others have moved up: the page that is no longer whole comes next.
    this.lastPage = Math.floor((this.loaded().length / newest.length) * MOST_AT_ONCE);
  }

  /** As a text: one reply may have a number where another has its digits. */
  private idOf(row: Row): string {
    const id = this.options.idOf?.(row) ?? (row as { id?: string | number }).id;
    return String(id ?? JSON.stringify(row));
  }
}
