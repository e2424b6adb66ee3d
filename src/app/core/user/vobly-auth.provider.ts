import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { VoblyAuth } from '../models/learning';
import { PersistentStore } from '../store/persistent-store';
import { SyncStore } from '../store/sync-store';

/** Sign-in to the learning service, which has an address and tokens of its own. */
@Service()
export class VoblyAuthProvider {
  private readonly http = inject(HttpClient);
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);

  private get url(): string {
    return `${this.syncStore.getItem('vobly_learn_url') ?? ''}api/v3`;
  }

  mobileAppLogin(): Observable<{ access_token: { token: string; refresh_token: string } }> {
    return this.http.get<{ access_token: { token: string; refresh_token: string } }>(
      `${this.url}/app_login`,
      { params: { format: 'json' } },
    );
  }

  userinfo(): Observable<{ user: { id: number; role: string } }> {
    return this.http.get<{ user: { id: number; role: string } }>(`${this.url}/me`);
  }

  refreshtoken(): Observable<object> {
    return this.http.post(
      `${this.url}/oauth/token`,
      {
        grant_type: 'refresh_token',
        refresh_token: this.store.get<string>('vobly_refresh_token') ?? null,
      },
      { params: { format: 'json' } },
    );
  }

  /** A user who leaves meanwhile has no use for the new tokens: their reply never arrives here. */
  renewToken(): void {
    this.refreshtoken().subscribe({
      next: (reply) => {
        const { accessToken, refreshToken } = new VoblyAuth(reply);
        this.store.set('vobly_token', accessToken);
        this.store.set('vobly_refresh_token', refreshToken);
      },
      error: () => undefined,
    });
  }
}
