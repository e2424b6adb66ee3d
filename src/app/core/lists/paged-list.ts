import { computed, DestroyRef, inject, signal } from '@angular/core';
import { defer, finalize, first, Observable, Subscription } from 'rxjs';
import { FailureRules, Failures, TRY_AGAIN_LATER } from '../http/failures.service';

interface Options<Row> extends FailureRules {
  /**
   * Tells whether a page was the last one; by default, that is the first empty page. A list that
   * never ends asks again whenever the user comes to its end.
   */
  endsAfter?: (rows: Row[], page: number) => boolean;
}

/**
 * A list that the server hands out in pages, counted from 1. A page counts when it has arrived; one
 * that failed is asked for again, one request runs at a time, and a reply of an older load is dropped.
 * Make it where a page's fields are made, call `restart()`, and show its end with `<list-end>`.
 */
export class PagedList<Row> {
  private readonly failures = inject(Failures);
  private readonly state = signal<'new' | 'loading' | 'idle' | 'failed' | 'ended'>('new');
  private readonly loadedRows = signal<Row[]>([]);
  private nextPage = 1;
  private request?: Subscription;

  readonly rows = this.loadedRows.asReadonly();
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly ended = computed(() => this.state() === 'ended');
  /** The server has answered, and there is nothing. */
  readonly empty = computed(
    () => !this.rows().length && (this.state() === 'idle' || this.state() === 'ended'),
  );

  constructor(
    private readonly load: (page: number) => Observable<Row[]>,
    private readonly options: Options<Row> = {},
  ) {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
  }

  /** Starts anew: nothing of the old list stays. */
  restart(): void {
    this.loadedRows.set([]);
    this.state.set('loading');
    void this.ask(1);
  }

  /** Starts anew behind the rows that stand; they stay until the first page is there, and when it fails. */
  refresh(): Promise<void> {
    const standing = this.rows().length || this.empty();
    if (!standing) this.state.set('loading');
    else if (this.loading()) this.state.set('idle');
    return this.ask(1);
  }

  /** Asks for the next page, or again for the one that failed. */
  loadMore(): void {
    if (this.ended() || this.request?.closed === false) return;
    this.state.set('loading');
    void this.ask(this.nextPage);
  }

  private ask(page: number): Promise<void> {
    const { endsAfter = (newest) => !newest.length } = this.options;
    this.request?.unsubscribe();
    return new Promise((resolve) => {
      this.request = defer(() => this.load(page))
        .pipe(first(), finalize(resolve))
        .subscribe({
          next: (newest) => {
            this.nextPage = page + 1;
            if (page === 1) this.loadedRows.set(newest);
            else if (newest.length) this.loadedRows.update((rows) => joined(rows, newest));
            this.state.set(endsAfter(newest, page) ? 'ended' : 'idle');
          },
          error: (error: unknown) => {
            if (this.loading()) this.state.set('failed');
            this.failures.show(
              error,
              this.failed() ? this.options : { otherwise: TRY_AGAIN_LATER, ...this.options },
            );
          },
        });
    });
  }
}

/** A record that was added meanwhile moves the others on: the last of one page comes again with the next. */
function joined<Row>(rows: Row[], newest: Row[]): Row[] {
  const idOf = (row: Row) => (row as { id?: unknown }).id ?? row;
  const known = new Set(rows.map(idOf));
  return [...rows, ...newest.filter((row) => !known.has(idOf(row)))];
}
