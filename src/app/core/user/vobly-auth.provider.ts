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

/**
 * Signs in to the learning service, which has its own address and tokens. Send requests to it like this:
 * `this.auth.asLearner(() => this.http.get(`${this.auth.address}api/v3/courses`))`.
 */
@Service()
export class VoblyAuthProvider {
  private readonly http = inject(HttpClient);
  private readonly auth = inject(AuthService);
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);

  /** Resolves when the token has been renewed, or when that has failed. */
  renewal: Promise<void> = Promise.resolve();

  constructor() {
    inject(AuthInterceptor).learnerRefused.subscribe(() => this.renewToken());
  }

  /** Ends with "/". Empty if the account has no learning service, or before `fetchKeys`. */
  get address(): string {
    return this.syncStore.getItem('vobly_learn_url') ?? '';
  }

  /** Undefined until the courses have been loaded. */
  get learner(): Learner | undefined {
    return this.store.get('vobly_user');
  }

  private get url(): string {
    return `${this.address}api/v3`;
  }

  /** Loads the address of the learning service and the keys to it. Emits false if the account has none. */
  fetchKeys(): Observable<boolean> {
    return this.auth.getVoblyToken().pipe(
      map((reply) => {
        const { learn_url, client_id, mobile_token } = reply ?? {};
        if (!learn_url) return false;
        // Without the slash, a path that is appended could change the host.
        this.syncStore.setItem('vobly_learn_url', learn_url.replace(/\/*$/, '/'));
        this.syncStore.setItem('vobly_clientId', String(client_id ?? ''));
        this.store.set('mobiletoken_vobly', mobile_token ?? undefined);
        return true;
      }),
    );
  }

  /** Signs in, if needed. If the service refuses the stored keys, gets new ones from the school. */
  private signIn(): Observable<unknown> {
    const signInWithNewKeys = this.fetchKeys().pipe(
      switchMap((hasService) =>
        hasService ? this.openSession() : throwError(() => new Refusal({})),
      ),
    );
    return defer(() => {
      if (this.store.get('vobly_token')) return of(true);
      if (!this.address) return signInWithNewKeys;
      return this.openSession().pipe(
        catchError((error: unknown) =>
          statusOf(error) ? signInWithNewKeys : throwError(() => error),
        ),
      );
    });
  }

  /**
   * Sends a request as the signed-in learner. If the token has expired, gets a new one or signs in again, and
   * then sends the request once more.
   */
  asLearner<Answer>(send: () => Observable<Answer>): Observable<Answer> {
    return defer(() => this.signIn()).pipe(
      switchMap(send),
      retry({
        count: 1,
        delay: (error: unknown) => {
          if (statusOf(error) !== 401) return throwError(() => error);
          const account = this.store.get('accesstoken');
          // If another account has signed in meanwhile, the request must not be sent again.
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

  /** If the user signs out meanwhile, the interceptor drops the reply, so the new tokens are never stored. */
  private renewToken(): void {
    this.renewal = new Promise((resolve) => {
      timer(500)
        .pipe(
          // After a sign-out, there is no token to renew.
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
