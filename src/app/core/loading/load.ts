import { computed, inject, signal, Signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, filter, Observable, of, startWith, Subject, switchMap, tap } from 'rxjs';
import { FailureRules, Failures, ReloadOptions, withoutToast } from './failures.service';

interface Options<Value, Params> extends FailureRules {
  /** What the value depends on; while it is undefined, nothing is loaded. */
  params?: () => Params;
  stream: (params: Exclude<Params, undefined>) => Observable<Value>;
}

export interface Loaded<Value> {
  readonly value: Signal<Value | undefined>;
  readonly isLoading: Signal<boolean>;
  /** Why there is no value; nothing while it is asked for again. */
  readonly error: Signal<Error | undefined>;
  /** The value stands, but could not be renewed; false while it is asked for again. */
  readonly outdated: Signal<boolean>;
  reload(options?: ReloadOptions): void;
}

/**
 * A value from the server that belongs to a choice. A new choice drops the old value and its late
 * reply at once, and so does leaving the page for good. `reload()` keeps the value that stands until
 * the new one is there, and when it fails. Call it where a page's fields are made, and show it with
 * `@if (album.value(); as album) { … } @else { <load-end [of]="album" /> }`
 * After the user has sent something: `reload({ afterSending: true })` and
 * `<renewal-failed [of]="album" />`.
 */
export function load<Value, Params = true>(options: Options<Value, Params>): Loaded<Value> {
  const failures = inject(Failures);
  const again = new Subject<void>();
  const renewalFailed = signal(false);
  let afterSending = false;
  const choice = computed(options.params ?? (() => true as Params));
  const resource = rxResource({
    params: choice,
    stream: ({ params }): Observable<Value> =>
      again.pipe(
        // For a moment, the request for the former choice still hears of it.
        filter(() => params === choice()),
        startWith(undefined),
        switchMap(() => options.stream(params)),
        tap(() => {
          renewalFailed.set(false);
          afterSending = false;
        }),
        catchError((error: unknown) => {
          const standing = value();
          if (standing === undefined) {
            failures.mention(error, options);
            throw error;
          }
          failures.show(error, afterSending ? withoutToast(options) : options);
          afterSending = false;
          renewalFailed.set(true);
          return of(standing);
        }),
      ),
  });
  const value = computed(() => (resource.hasValue() ? resource.value() : undefined));
  return {
    value,
    isLoading: resource.isLoading,
    error: computed(() => (resource.isLoading() ? undefined : resource.error())),
    outdated: computed(() => renewalFailed() && value() !== undefined && !resource.isLoading()),
    reload: (how) => {
      afterSending = !!how?.afterSending;
      // The resource goes on with its first request, whose reply may not know yet what has changed.
      if (!resource.reload()) again.next();
    },
  };
}
