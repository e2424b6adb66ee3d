/*
 * Checks the one-time code that follows a correct password and hands the received token to
 * `SignIn`. The challenge comes from the navigation state and lives on in `current`, which a
 * successful resend renews. Both countdowns are derived from `current` and a clock that ticks each
 * second, so renewing `sentAt` restarts them together. A code reaches `verifyOtp` through the
 * boxes, whether the user types it or the SMS listener fills it in.
 */
import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { catchError, from, interval, map, of, startWith, switchMap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Submission } from '../../core/loading/submission';
import { SmsRetrieverService } from '../../core/platform/sms-retriever.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AuthService, OtpChallenge } from '../../core/user/auth.service';
import { CodeBoxes } from '../code-boxes';
import { SignInFrame } from '../sign-in-frame';
import { SignIn } from '../sign-in.service';
import { clockText, secondsLeft } from './countdown';

/** Error codes of the server that have their own text. */
const REASONS = [
  'invalid_otp',
  'otp_expired',
  'otp_max_attempts',
  'otp_not_found',
  'challenge_invalid',
  'challenge_expired',
];
/** Seconds before users can request another code. It is 31 because the countdown shows 30 to 00. */
const RESEND_DELAY = 31;

/** Asks for the code of the second factor, after the password. */
@Component({
  selector: 'app-two-factor-login-page',
  imports: [CodeBoxes, IonButton, SignInFrame, TranslatorPipe],
  templateUrl: './two-factor-login.page.html',
  styles: 'strong { overflow-wrap: anywhere }',
})
export class TwoFactorLoginPagePage {
  private readonly auth = inject(AuthService);
  private readonly sms = inject(SmsRetrieverService);
  private readonly signIn = inject(SignIn);
  private readonly common = inject(CommonService);
  private readonly boxes = viewChild.required(CodeBoxes);

  /**
   * Whoever opens this page must pass `otpData` in the navigation state. The fields below read the
   * challenge while the page is being created, so it can't be filled in later.
   */
  readonly challenge = (inject(Location).getState() as { otpData: OtpChallenge }).otpData;
  /** Where the school has sent the code, if the school says so. */
  readonly mobileLast4 =
    this.challenge.method !== 'email' && this.challenge.masked_contact?.mobile?.slice(-4);
  /**
   * False if the code went out by SMS only, and undefined if the school names no address. Any
   * other method, such as one that uses both ways, shows the address.
   */
  readonly emailMask = this.challenge.method !== 'sms' && this.challenge.masked_contact?.email;

  /**
   * `sentAt` is the time on the phone's clock when the page is created, not a time from the
   * server.
   */
  private readonly current = signal({ ...this.challenge, sentAt: Date.now() });
  // Reads the clock instead of counting, because phones stop timers while the user reads the SMS.
  private readonly now = toSignal(
    interval(1000).pipe(
      startWith(0),
      map(() => Date.now()),
    ),
    { requireSync: true },
  );
  /**
   * With 300 valid seconds and 1.5 seconds gone, the elapsed time is rounded down to 1, so 299 are
   * left and the page shows "04:59".
   */
  private readonly validSeconds = computed(() =>
    secondsLeft(this.current().sentAt, this.current().expires_in_seconds, this.now()),
  );
  private readonly secondsToResend = computed(() =>
    secondsLeft(this.current().sentAt, RESEND_DELAY, this.now()),
  );
  /**
   * Gives the number 0, not "00:00", when the time is over, so a condition can test the value
   * directly.
   */
  readonly formattedTime = computed(() => this.validSeconds() && clockText(this.validSeconds()));
  /**
   * Shows one second less than is left: 31 gives "30" and 1 gives "00". The number 0 then means
   * that the wait is over, and differs from the text "00".
   */
  readonly resendFormattedTime = computed(
    () => this.secondsToResend() && String(this.secondsToResend() - 1).padStart(2, '0'),
  );

  readonly submission = new Submission();

  ionViewWillEnter(): void {
    void this.startSmsListener();
  }

  ionViewDidEnter(): void {
    this.boxes().focus();
  }

  ionViewWillLeave(): void {
    void this.sms.stopWatching();
  }

  /**
   * An expired code isn't sent at all. The check uses the same countdown that the page shows.
   */
  verifyOtp(): void {
    if (!this.validSeconds()) return this.showToast('otp_expired_resend');
    this.submission
      .send(this.auth.verifyTwoFactorOtp(this.current().challenge_token, this.boxes().code()), {
        loader: 'Verifying OTP',
        toast: 'twofaauthlogin.verification_failed',
      })
      .subscribe(({ success, status, token, code: reason }) => {
        // The second argument marks this as a sign-in with a password, which this step completes.
        // `enter` then limits employees to one account.
        if (success === true && status === 'login_success')
          return void this.signIn.enter([token!], true);
        this.showToast(knownReason(reason) ?? 'generic_error');
        this.boxes().clear();
      });
  }

  /**
   * Asks for the app's hash first, because the request for a new code carries it. A reply without
   * success and a failed request end in the same subscriber, and differ only in the text used when
   * the reason is unknown.
   */
  resendOtp(): void {
    const { challenge_token } = this.current();
    const request = from(this.sms.getAppHash()).pipe(
      switchMap((smsretriverhashcode) =>
        this.auth.resendTwoFactorOtp({ challenge_token, smsretriverhashcode }),
      ),
      map((reply) => ({ ...reply, defaultText: 'resend_refused' })),
      // An error reply may contain the reason, too.
      catchError(({ error }: HttpErrorResponse) =>
        of({ ...(error as Partial<OtpChallenge>), success: false, defaultText: 'resend_failed' }),
      ),
    );
    this.submission
      .send(request, { loader: 'Resending OTP' })
      .subscribe(({ success, code, defaultText, ...challenge }) => {
        // Returns before `current` changes, so a refused resend leaves the old challenge and its
        // countdown in force.
        if (!success) return this.showToast(knownReason(code) ?? defaultText);
        // Fields in the reply replace the old ones, such as a new `challenge_token`, and fields it
        // lacks keep their values.
        this.current.update((previous) => ({ ...previous, ...challenge, sentAt: Date.now() }));
        this.showToast('otp_sent_success');
        this.boxes().clear();
        void this.startSmsListener();
      });
  }

  /**
   * Waits for one message; without a code, nothing happens. The boxes must be filled before
   * `verifyOtp` runs, because it reads the code from them.
   */
  private async startSmsListener(): Promise<void> {
    const code = await this.sms.watchOtp();
    if (!code) return;
    this.boxes().show(code);
    this.verifyOtp();
  }

  private showToast(text: string): void {
    void this.common.presentToast(`twofaauthlogin.${text}`, 2500);
  }
}

/**
 * Returns undefined for an unknown or missing code, so that callers can add their own text with
 * `??`.
 */
const knownReason = (reason?: string) => REASONS.find((known) => known === reason);

const TwoFactorLoginPagePageModule: Routes = [{ path: '', component: TwoFactorLoginPagePage }];

export default TwoFactorLoginPagePageModule;
