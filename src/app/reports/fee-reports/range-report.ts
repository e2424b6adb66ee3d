import { signal, WritableSignal } from '@angular/core';
import { map, Observable } from 'rxjs';
import { assertSuccessFlag, Reply } from '../../core/http/reply';
import { loadPages, Pages } from '../../core/lists/load-pages';
import { knownCodes } from '../failures';
import { DateRange } from '../ranges';

/** A report over a range of days; whoever comes back to it finds it anew, at its first page. */
export class RangeReport<Answer extends Reply> {
  readonly range: WritableSignal<DateRange | undefined>;
  private readonly visits = signal(0);
  readonly pages: Pages<Answer>;

  constructor(range: DateRange, stream: (page: number, range: DateRange) => Observable<Answer>) {
    this.range = signal(range);
    this.pages = loadPages({
      params: () => (this.visits() ? { range: this.range()!, visit: this.visits() } : undefined),
      stream: ({ range }, page) => stream(page, range).pipe(map(assertSuccessFlag)),
      ...knownCodes,
      forbidden: 'stay',
    });
  }

  /** Call it whenever the page is entered. */
  enter(): void {
    this.visits.update((visits) => visits + 1);
  }
}
