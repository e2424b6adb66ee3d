import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  catchError,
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

/** Whether the user in use has the partner learning service. */
@Service()
export class PartnerStatus {
  private readonly http = inject(HttpClient);
  private askedFor?: Id;

  /** Takes the user in use, whenever there is another one. */
  readonly masterUserIdSubject = new Subject<Id>();

  /** For the user last pushed; a failure reads as off. */
  readonly isLumoraPluginEnabled = this.masterUserIdSubject.pipe(
    // At a launch, the tabs and home both push him.
    filter((user) => user !== this.askedFor),
    startWith(undefined),
    pairwise(),
    switchMap(([previous, user]) => {
      const status = this.askFor(user!);
      // Another user's answer must not stand until his own is there.
      return previous !== undefined && previous !== user ? status.pipe(startWith(false)) : status;
    }),
    shareReplay(1),
  );

  private askFor(user_id: Id): Observable<boolean> {
    this.askedFor = user_id;
    const url = `${AppSettings.MS_DOMAIN}/api/v1/auths/pluginStatus`;
    return this.http.get<{ plugin_status: boolean }>(url, { params: { user_id } }).pipe(
      map((reply) => reply.plugin_status),
      catchError(() => of(false)),
      finalize(() => (this.askedFor = undefined)),
    );
  }
}
