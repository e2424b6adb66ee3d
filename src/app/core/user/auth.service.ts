import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { defer, Observable, switchMap } from 'rxjs';
import { Sender, sentBy } from '../http/sender';
import { Id } from '../models/model';
import { isAndroid } from '../platform/platform';
import { SmsRetrieverService } from '../platform/sms-retriever.service';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { withLatinDigits } from '../texts/digits';

/** An account as a successful sign-in hands it over. */
export interface TokenRecord {
  username: string;
  role: string;
  access_token: string;
  user_id: Id;
  /** Equal to 1 when the user must choose a new password first. */
  password_reset_required: unknown;
  /** A guardian's is the list of his wards. */
  profile: object | object[];
}

/** Reply to a password or a second-factor code. */
export interface SignInReply {
  success: boolean;
  status: 'login_success' | 'otp_required' | 'error';
  token?: TokenRecord;
  message?: string;
  code?: string;
}

/** A sign-in that waits for its second factor. */
export interface OtpChallenge extends SignInReply {
  method: 'sms' | 'email' | 'both';
  masked_contact?: { mobile?: string; email?: string } | null;
  challenge_token: string;
  expires_in_seconds: number;
}

/** Reply to a request for a one-time code, and to the code. The server spells its flag this way here. */
export interface OtpReply<Token> {
  succes?: unknown;
  token?: Token;
  error?: string[] | string;
}

export interface CodeRequestToken {
  otp_secret: string;
  mobile_identifier: string;
  user_id: Id;
}

export interface PasswordReply {
  succes?: unknown;
  token?: Pick<TokenRecord, 'password_reset_required' | 'role' | 'access_token' | 'profile'>;
  description?: string;
}

/** Where the account's learning service is, and what the app shows there to sign in. */
export interface LearningKeys {
  learn_url?: string | null;
  client_id?: string | null;
  mobile_token?: string | null;
}

type IdentifierField = 'mobile_number' | 'email';

/** The school server's sign-in requests. It stores nothing and shows nothing. */
@Service()
export class AuthService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(PersistentStore);
  private readonly sms = inject(SmsRetrieverService);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  getTokenByUsernameAndPassword(username: string, password: string): Observable<SignInReply> {
    return defer(() => this.hashForSms()).pipe(
      switchMap((hash) =>
        this.http.post<SignInReply>(`${this.url}/v1/auth/login_with_password`, {
          username,
          password,
          ...(hash && { smsretriverhashcode: hash }),
        }),
      ),
    );
  }

  getOTP(mobileNumber: string): Observable<OtpReply<CodeRequestToken>> {
    return this.askForToken({ type: 'otp_secret', mobile_number: withLatinDigits(mobileNumber) });
  }

  getOTPByEmail(email: string): Observable<OtpReply<CodeRequestToken>> {
    return this.askForToken({ type: 'otp_secret', email });
  }

  /** The code unlocks every account that belongs to the number or the address. */
  verifyOTP(
    identifier: string,
    secret: string,
    code: string,
    field: IdentifierField,
  ): Observable<OtpReply<TokenRecord[]>> {
    return this.askForToken({
      type: 'otp',
      otp_secret: secret,
      otp_value: withLatinDigits(code),
      [field]: identifier,
    });
  }

  resendOTP(
    identifier: string,
    field: IdentifierField,
    secret: string,
  ): Observable<OtpReply<never>> {
    return this.askForToken({ type: 'otp_resend', otp_secret: secret, [field]: identifier });
  }

  /** With the old password it is a change, without it the reset that the server demanded. */
  resetPassword(passwords: {
    old_password?: string;
    new_password: string;
  }): Observable<PasswordReply> {
    return this.http.post<PasswordReply>(`${this.url}/app_tokens/reset_password`, passwords);
  }

  verifyTwoFactorOtp(challengeToken: string, code: string): Observable<SignInReply> {
    return this.http.post<SignInReply>(`${this.url}/v1/auth/verify_otp`, {
      challenge_token: challengeToken,
      otp_code: withLatinDigits(code),
    });
  }

  resendTwoFactorOtp(challenge: {
    challenge_token: string;
    smsretriverhashcode: string | null;
  }): Observable<Partial<OtpChallenge>> {
    return this.http.post<Partial<OtpChallenge>>(`${this.url}/v1/auth/resend_otp`, challenge);
  }

  /** Accounts without the learning service are refused. */
  getVoblyToken(): Observable<LearningKeys | null> {
    return this.http.post<LearningKeys | null>(`${this.url}/learn_auth/`, {});
  }

  /** No more pushes for this phone. */
  deleteDevice(deviceId: string, deviceType: string, sender: Sender): Observable<unknown> {
    return this.http.delete(`${this.url}/mobile_devices/${encodeURIComponent(deviceId)}`, {
      params: { device_type: deviceType },
      context: sentBy(sender),
    });
  }

  /** The server forgets the user's token. */
  logout(userId: Id | undefined, sender: Sender): Observable<unknown> {
    return this.http.delete(`${this.url}/app_tokens/${encodeURIComponent(userId ?? 'user')}`, {
      context: sentBy(sender),
    });
  }

  private askForToken<Answer>(params: Record<string, string>): Observable<Answer> {
    return this.http.post<Answer>(`${this.url}/app_tokens`, {}, { params });
  }

  /** With it in the SMS, an Android phone hands the code to the app by itself. */
  private async hashForSms(): Promise<string | null> {
    const codesBySms = this.store.get('2fa_enabled') && this.store.get('sms_otp_enabled');
    return codesBySms && isAndroid() ? this.sms.getAppHash() : null;
  }
}
