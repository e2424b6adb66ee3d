import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  catchError,
  defer,
  filter,
  from,
  map,
  Observable,
  of,
  retry,
  switchMap,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { AuthInterceptor } from '../http/auth.interceptor';
import { Refusal, statusOf } from '../http/reply';
import { Learner, VoblyAuth } from '../models/learning';
import { PersistentStore } from '../store/persistent-store';
import { SyncStore } from '../store/sync-store';
import { AuthService } from './auth.service';

/** Sign-in to the learning service, which has an address and tokens of its own. */
@Service()
export class VoblyAuthProvider {
  private readonly http = inject(HttpClient);
  private readonly auth = inject(AuthService);
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);

  /** Resolves when no renewal of the token is under way any more, however it ended. */
  renewal: Promise<void> = Promise.resolve();

  constructor() {
    inject(AuthInterceptor).learnerRefused.subscribe(() => this.renewToken());
  }

  /** Ends with a slash; empty for an account without the service, or before anybody has asked. */
  get address(): string {
    return this.syncStore.getItem('vobly_learn_url') ?? '';
  }

  /** Known once the courses have been loaded. */
  get learner(): Learner | undefined {
    return this.store.get('vobly_user');
  }

  private get url(): string {
    return `${this.address}api/v3`;
  }

  /** Asks the school where the service is, and for the keys to it; tells whether the account has one. */
  fetchKeys(): Observable<boolean> {
    return this.auth.getVoblyToken().pipe(
      map((reply) => {
        const { learn_url, client_id, mobile_token } = reply ?? {};
        if (!learn_url) return false;
        // Without the slash, what follows could name another host.
        this.syncStore.setItem('vobly_learn_url', learn_url.replace(/\/*$/, '/'));
        this.syncStore.setItem('vobly_clientId', String(client_id ?? ''));
        this.store.set('mobiletoken_vobly', mobile_token ?? undefined);
        return true;
      }),
    );
  }

  /** Signs in unless that has happened. The service may refuse keys that the school has replaced meanwhile. */
  private signIn(): Observable<unknown> {
    const signInAnew = this.fetchKeys().pipe(
      switchMap((hasService) =>
        hasService ? this.openSession() : throwError(() => new Refusal({})),
      ),
    );
    return defer(() => {
      if (this.store.get('vobly_token')) return of(true);
      if (!this.address) return signInAnew;
      return this.openSession().pipe(
        catchError((error: unknown) => (statusOf(error) ? signInAnew : throwError(() => error))),
      );
    });
  }

  /**
   * Sends a request as the learner. His token ends while he reads: then he gets a new one, or is signed
   * in anew, and the request is sent once more.
   */
  asLearner<Answer>(send: () => Observable<Answer>): Observable<Answer> {
    return defer(() => this.signIn()).pipe(
      switchMap(send),
      retry({
        count: 1,
        delay: (error: unknown) => {
          if (statusOf(error) !== 401) return throwError(() => error);
          const account = this.store.get('accesstoken');
          // Nothing is sent in the name of who has signed in meanwhile.
          return from(this.renewal).pipe(filter(() => account === this.store.get('accesstoken')));
        },
      }),
    );
  }

  mobileAppLogin(): Observable<object> {
    return this.http.get<object>(`${this.url}/app_login`, { params: { format: 'json' } });
  }

  userinfo(): Observable<object> {
    return this.asLearner(() => this.http.get<object>(`${this.url}/me`));
  }

  refreshtoken(): Observable<object> {
    return this.http.post(
      `${this.url}/oauth/token`,
      {
        grant_type: 'refresh_token',
        refresh_token: this.store.get('vobly_refresh_token') ?? null,
      },
      { params: { format: 'json' } },
    );
  }

  /** A user who leaves meanwhile has no use for the new tokens: their reply never arrives here. */
  private renewToken(): void {
    this.renewal = new Promise((resolve) => {
      timer(500)
        .pipe(
          // Who has signed out meanwhile has nothing to renew.
          filter(() => !!this.store.get('vobly_refresh_token')),
          switchMap(() => this.refreshtoken()),
        )
        .subscribe({
          next: (reply) => {
            const { accessToken, refreshToken } = new VoblyAuth(reply);
            this.store.set('vobly_token', accessToken as string);
            this.store.set('vobly_refresh_token', refreshToken);
          },
          error: () => resolve(),
          complete: resolve,
        });
    });
  }

  private openSession(): Observable<unknown> {
    return defer(() => this.mobileAppLogin()).pipe(
      tap((reply) => {
        const { accessToken } = new VoblyAuth(reply);
        if (typeof accessToken !== 'object') throw new Refusal({});
        this.store.set('vobly_token', accessToken.token);
        this.store.set('vobly_refresh_token', accessToken.refreshToken);
      }),
    );
  }
}
