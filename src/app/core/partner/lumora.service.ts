import { HttpBackend, HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { lastValueFrom, mergeMap, Observable, tap } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { PATIENCE } from '../http/auth.interceptor';
import { Id } from '../models/model';
import { Outside } from '../platform/outside';
import { AppSettings } from '../settings/app-settings';
import { UserService } from '../user/user.service';

/** Tells the partner's app which page to open. */
export interface HandOver {
  Action: string;
  [detail: string]: unknown;
}

interface TokenReply {
  data?: { Status: string; AccessTokenEncrypted: string; AccessTokenSignature: string };
}

export interface TodoReply {
  data?: {
    Status: string;
    ScheduledTest?: object[];
    Assignments?: object[];
    Meetings?: object[];
  };
}

/**
 * Opens the partner's learning service for the signed-in user, and loads the user's tasks there:
 * `this.lumora.navigateToLumora({ Action: 'myschool' })`. A link in a template only needs `[lumora-link]`.
 */
@Service()
export class LumoraService {
  // Without the interceptors, which would send the school's token to the partner.
  private readonly http = new HttpClient(inject(HttpBackend));
  private readonly user = inject(UserService);
  private readonly common = inject(CommonService);
  private readonly outside = inject(Outside);
  private readonly url = `${AppSettings.MS_DOMAIN}/api/v1/auths`;
  private isOpening = false;

  /** Opens the partner's app, or its web pages, with the user signed in there. */
  async navigateToLumora(target?: HandOver | ''): Promise<void> {
    const identity = this.identity();
    if (!identity.user_id || !target) return console.error('Invalid id, params');
    // A second tap must not open the partner's app again.
    if (this.isOpening) return;
    this.isOpening = true;
    const handOver = this.http
      .post<TokenReply>(`${this.url}/getToken`, identity, { timeout: PATIENCE })
      .pipe(
        mergeMap((reply) => this.outside.openInBrowser(handOverAddress(reply, target))),
        tap((opened) => {
          if (!opened) throw new Error('The partner service did not open.');
        }),
        this.common.whileLoading('open_lumora'),
      );
    await lastValueFrom(handOver)
      .catch(() => this.common.presentToast('toast.error_try_again_later', 2000))
      .finally(() => (this.isOpening = false));
  }

  getTodoList(): Observable<TodoReply> {
    return this.http.get<TodoReply>(`${this.url}/todoApi`, { params: { ...this.identity() } });
  }

  private identity(): { user_id: Id; student_id?: Id } {
    const user_id = this.user.getMasterUserId() ?? '';
    if (this.user.getRole() !== 'guardian') return { user_id };
    return { user_id, student_id: this.user.getUserId() ?? '' };
  }
}

function handOverAddress({ data }: TokenReply, target: HandOver): string {
  if (data?.Status !== 'SUCCESS') throw new Error('The partner service refused.');
  const { AccessTokenEncrypted, AccessTokenSignature } = data;
  const handOver = { AccessTokenEncrypted, AccessTokenSignature, ...target };
  return `${AppSettings.LUMORA_APPLINKS_URL}?data=${encodeURIComponent(JSON.stringify(handOver))}`;
}
