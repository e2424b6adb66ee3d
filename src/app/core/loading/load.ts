import { computed, inject, signal, Signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, filter, Observable, of, startWith, Subject, switchMap, tap } from 'rxjs';
import { FailureRules, Failures, ReloadOptions, withoutToast } from './failures.service';

interface Options<Value, Params> extends FailureRules {
  /** What the request depends on, such as the chosen day. While it is undefined, nothing is loaded. */
  params?: () => Params;
  stream: (params: Exclude<Params, undefined>) => Observable<Value>;
}

export interface Loaded<Value> {
  readonly value: Signal<Value | undefined>;
  readonly isLoading: Signal<boolean>;
  /** Why there is no value. Undefined during a retry. */
  readonly error: Signal<Error | undefined>;
  /** The last reload failed, so the value may be stale. False during a retry. */
  readonly outdated: Signal<boolean>;
  reload(options?: ReloadOptions): void;
}

/**
 * Loads a value from the server, and loads it again when `params` changes. Call it in a field of the page:
 *
 *     readonly album = load({ params: this.albumId, stream: (id) => this.albums.loadAlbum(id) });
 *
 *     @if (album.value(); as album) { … } @else { <load-end [of]="album" /> }
 *
 * When `params` changes, the old value disappears at once, and a late reply for it is ignored.
 *
 * `reload()` keeps the old value until the new one arrives. If the request fails, the old value stays, and
 * `<renewal-failed [of]="album" />` says that it is stale. When the user has just sent something, call
 * `reload({ afterSending: true })`.
 */
export function load<Value, Params = true>(options: Options<Value, Params>): Loaded<Value> {
  const failures = inject(Failures);
  const reloads = new Subject<void>();
  const reloadFailed = signal(false);
  let afterSending = false;
  const currentParams = computed(options.params ?? (() => true as Params));
  const resource = rxResource({
    params: currentParams,
    stream: ({ params }): Observable<Value> =>
      reloads.pipe(
        // After a change of params, the old request is still subscribed for a moment. It ignores reloads.
        filter(() => params === currentParams()),
        startWith(undefined),
        switchMap(() => options.stream(params)),
        tap(() => {
          reloadFailed.set(false);
          afterSending = false;
        }),
        catchError((error: unknown) => {
          const oldValue = value();
          if (oldValue === undefined) {
            failures.mention(error, options);
            throw error;
          }
          failures.show(error, afterSending ? withoutToast(options) : options);
          afterSending = false;
          reloadFailed.set(true);
          return of(oldValue);
        }),
      ),
  });
  const value = computed(() => (resource.hasValue() ? resource.value() : undefined));
  return {
    value,
    isLoading: resource.isLoading,
    error: computed(() => (resource.isLoading() ? undefined : resource.error())),
    outdated: computed(() => reloadFailed() && value() !== undefined && !resource.isLoading()),
    reload: (reloadOptions) => {
      afterSending = !!reloadOptions?.afterSending;
      // While the first request is in flight, `resource.reload()` does nothing. Its reply may already be
      // stale, so the request is sent again.
      if (!resource.reload()) reloads.next();
    },
  };
}
