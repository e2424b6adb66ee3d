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

/** An account in the reply to a successful sign-in. */
export interface TokenRecord {
  username: string;
  role: string;
  access_token: string;
  user_id: Id;
  /** 1 if the user must choose a new password first. */
  password_reset_required: unknown;
  /** For a guardian, the list of the children. */
  profile: object | object[];
}

/** The reply to a password or to the code of a second factor. */
export interface SignInReply {
  success: boolean;
  status: 'login_success' | 'otp_required' | 'error';
  token?: TokenRecord;
  message?: string;
  code?: string;
}

/** The reply to a password if the account has a second factor: a code by SMS or e-mail. */
export interface OtpChallenge extends SignInReply {
  method: 'sms' | 'email' | 'both';
  masked_contact?: { mobile?: string; email?: string } | null;
  challenge_token: string;
  expires_in_seconds: number;
}

/** The reply to a request for a one-time code, and to the code itself. The server misspells `success` here. */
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

/** The address of the account's learning service, and the keys to sign in there. */
export interface LearningKeys {
  learn_url?: string | null;
  client_id?: string | null;
  mobile_token?: string | null;
}

type IdentifierField = 'mobile_number' | 'email';

/** Sends the requests to sign in and out. The callers store the reply and show messages. */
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

  /** The reply contains all accounts with this phone number or e-mail address. */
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

  /** Needs the old password, unless the server itself has asked for a new one. */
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

  /** The server refuses accounts that have no learning service. */
  getVoblyToken(): Observable<LearningKeys | null> {
    return this.http.post<LearningKeys | null>(`${this.url}/learn_auth/`, {});
  }

  /** Ends the pushes to this phone. */
  deleteDevice(deviceId: string, deviceType: string, sender: Sender): Observable<unknown> {
    return this.http.delete(`${this.url}/mobile_devices/${encodeURIComponent(deviceId)}`, {
      params: { device_type: deviceType },
      context: sentBy(sender),
    });
  }

  /** Makes the user's token invalid. */
  logout(userId: Id | undefined, sender: Sender): Observable<unknown> {
    return this.http.delete(`${this.url}/app_tokens/${encodeURIComponent(userId ?? 'user')}`, {
      context: sentBy(sender),
    });
  }

  private askForToken<Answer>(params: Record<string, string>): Observable<Answer> {
    return this.http.post<Answer>(`${this.url}/app_tokens`, {}, { params });
  }

  /** If an SMS contains this hash, Android gives the SMS to the app, which then reads the code. */
  private async hashForSms(): Promise<string | null> {
    const codesBySms = this.store.get('2fa_enabled') && this.store.get('sms_otp_enabled');
    return codesBySms && isAndroid() ? this.sms.getAppHash() : null;
  }
}
