import { computed, linkedSignal, Signal, untracked } from '@angular/core';
import { map, Observable, tap } from 'rxjs';
import { FailureRules } from '../loading/failures.service';
import { load, Loaded } from '../loading/load';

interface Options<Value, Params> extends FailureRules {
  /** What the list depends on. While it is undefined, nothing is loaded. */
  params?: () => Params;
  stream: (params: Exclude<Params, undefined>, page: number) => Observable<Value>;
}

export interface Pages<Value> extends Loaded<Value> {
  /** The number of the visible page, or of the page that is loading. */
  readonly page: Signal<number>;
  turnTo(page: number): void;
}

/**
 * Like `load()`, for a list in numbered pages. The value is the reply for one page. The old page stays until
 * the next one arrives, and if the request fails. When `params` change, the list starts at page 1:
 *
 *     readonly report = loadPages({
 *       params: this.day,
 *       stream: (day, page) => this.service.loadReport(day, page).pipe(map(assertSuccess)),
 *     });
 *
 *     <qv-pager [size]="10" [count]="reply.total" [page]="report.page()" (change)="report.turnTo($event.page)" />
 */
export function loadPages<Value, Params = true>({
  params = () => true as Params,
  stream,
  ...rules
}: Options<Value, Params>): Pages<Value> {
  const choice = computed(params);
  const page = linkedSignal({ source: choice, computation: () => 1 });
  const shown = load({
    ...rules,
    params: choice,
    stream: (chosen) => {
      const asked = untracked(page);
      return stream(chosen, asked).pipe(
        map((value) => ({ value, page: asked })),
        tap({ error: () => page.set(shown.value()?.page ?? 1) }),
      );
    },
  });
  return {
    ...shown,
    value: computed(() => shown.value()?.value),
    page: page.asReadonly(),
    turnTo: (next) => {
      page.set(next);
      shown.reload();
    },
  };
}
