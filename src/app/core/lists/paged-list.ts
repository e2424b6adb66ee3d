import { computed, DestroyRef, inject, signal } from '@angular/core';
import { Observable, Subscription } from 'rxjs';
import { FailureRules, Failures } from '../http/failures.service';

interface Options<Row> extends FailureRules {
  firstPage?: number;
  /** Tells from the newest page and all rows whether the list is complete; by default, at the first empty page. */
  endsAfter?: (page: Row[], rows: Row[]) => boolean;
}

/**
 * A list that the server hands out in pages. A page counts when it has arrived; one that failed is
 * asked for again, one request runs at a time, and a reply of an older load is dropped.
 * Call it where a page's fields are made, and show its end with `<list-end>`.
 */
export class PagedList<Row> {
  private readonly failures = inject(Failures);
  private readonly state = signal<'idle' | 'loading' | 'failed' | 'ended'>('idle');
  private readonly loadedRows = signal<Row[]>([]);
  private request?: Subscription;
  private nextPage: number;

  readonly rows = this.loadedRows.asReadonly();
  readonly loading = computed(() => this.state() === 'loading');
  readonly failed = computed(() => this.state() === 'failed');
  readonly ended = computed(() => this.state() === 'ended');
  readonly empty = computed(() => this.ended() && !this.rows().length);

  constructor(
    private readonly load: (page: number) => Observable<Row[]>,
    private readonly options: Options<Row> = {},
  ) {
    this.nextPage = options.firstPage ?? 1;
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
  }

  /** Starts anew: nothing of the old list stays. */
  restart(): void {
    this.request?.unsubscribe();
    this.loadedRows.set([]);
    this.nextPage = this.options.firstPage ?? 1;
    this.state.set('idle');
    this.loadMore();
  }

  loadMore(): void {
    if (this.loading() || this.ended()) return;
    this.state.set('loading');
    this.request = this.load(this.nextPage).subscribe({
      next: (page) => {
        this.nextPage++;
        this.loadedRows.update((rows) => [...rows, ...page]);
        const endsAfter = this.options.endsAfter ?? ((newest) => !newest.length);
        this.state.set(endsAfter(page, this.rows()) ? 'ended' : 'idle');
      },
      error: (error: unknown) => {
        this.state.set('failed');
        this.failures.show(error, this.options);
      },
    });
  }
}
