import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  catchError,
  EMPTY,
  filter,
  finalize,
  map,
  Observable,
  of,
  pairwise,
  shareReplay,
  startWith,
  Subject,
  switchMap,
} from 'rxjs';
import { Id } from '../models/model';
import { AppSettings } from '../settings/app-settings';

/**
 * Tells whether the current user has the partner's learning service:
 * `toSignal(inject(PartnerStatus).isLumoraPluginEnabled)`. In a template, use `show-if-lumora-plugin-enabled`.
 */
@Service()
export class PartnerStatus {
  private readonly http = inject(HttpClient);
  private requestedUser?: Id;

  /** Call `next` with the user's id when the account changes. */
  readonly masterUserIdSubject = new Subject<Id>();

  /**
   * The status of the user whose id came last. If the request fails, the user keeps their last status. Without one, it
   * is false.
   */
  readonly isLumoraPluginEnabled = this.masterUserIdSubject.pipe(
    // When the app starts, the tabs and home both send the same id. One request is enough.
    filter((user) => user !== this.requestedUser),
    startWith(undefined),
    pairwise(),
    switchMap(([previous, user]) => {
      if (previous === user) return this.loadStatus(user!).pipe(catchError(() => EMPTY));
      const status = this.loadStatus(user!).pipe(catchError(() => of(false)));
      // Until the reply for the new user is there, the status of the previous user must not apply.
      return previous === undefined ? status : status.pipe(startWith(false));
    }),
    shareReplay(1),
  );

  private loadStatus(user_id: Id): Observable<boolean> {
    this.requestedUser = user_id;
    const url = `${AppSettings.MS_DOMAIN}/api/v1/auths/pluginStatus`;
    return this.http.get<{ plugin_status: boolean }>(url, { params: { user_id } }).pipe(
      map((reply) => reply.plugin_status),
      finalize(() => (this.requestedUser = undefined)),
    );
  }
}
