import { Location } from '@angular/common';
import { Component, DestroyRef, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { timer } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { SendButton } from '../../core/loading/send-button';
import { AuthService, OtpReply, TokenRecord } from '../../core/user/auth.service';
import { CodeBoxes } from '../code-boxes';
import { SentCode } from '../code-request';
import { refusalToast } from '../refusal-toast';
import { SignInFrame } from '../sign-in-frame';

addIcons({ checkmarkCircle });

const MAX_CODES = 4;
const RESEND_DELAY = 5000;

/** Signs in with the code that the school has sent. Users can request another code. */
@Component({
  selector: 'page-otp',
  imports: [
    CodeBoxes,
    IonButton,
    IonIcon,
    IonRouterLink,
    RouterLink,
    SendButton,
    SignInFrame,
    TranslatorPipe,
  ],
  templateUrl: './otp.page.html',
  styles: `
    .sent {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      color: var(--ion-color-success);
    }
  `,
})
export class OtpPage {
  private readonly auth = inject(AuthService);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);
  private readonly boxes = viewChild.required(CodeBoxes);

  private readonly sent = (inject(Location).getState() as { data: SentCode }).data;
  readonly otpType = this.sent.email ? 'email' : 'mobile_number';
  private readonly identifier = this.sent[this.otpType] ?? '';

  readonly submission = new Submission();
  readonly justSent = signal(true);
  private sentCodes = 1;
  readonly canResend = signal(false);
  readonly isExhausted = signal(false);

  constructor() {
    this.allowResendLater();
  }

  ionViewDidEnter(): void {
    this.boxes().focus();
  }

  verifyOtp(): void {
    const code = this.boxes().code();
    if (!code) return void this.common.presentToast('toast.enter_otp', 3000);
    this.submission
      .send(this.auth.verifyOTP(this.identifier, this.sent.otp_secret, code, this.otpType), {
        loader: 'Verifying OTP',
        forbidden: 'replace',
        toast: refusalToast,
      })
      .subscribe((reply) => this.openConfirmation(reply));
  }

  resendOtp(): void {
    // If this request fails, the button doesn't come back.
    this.canResend.set(false);
    this.justSent.set(false);
    this.submission
      .send(this.auth.resendOTP(this.identifier, this.otpType, this.sent.otp_secret), {
        loader: 'Resending OTP',
        forbidden: 'replace',
        toast: refusalToast,
      })
      .subscribe(({ succes }) => {
        if (++this.sentCodes < MAX_CODES) this.allowResendLater();
        else this.isExhausted.set(true);
        if (succes === undefined || succes === true) this.justSent.set(true);
        else void this.common.presentToast('toast.error_try_again_later', 4000);
        this.boxes().clear();
      });
  }

  private allowResendLater(): void {
    timer(RESEND_DELAY)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.canResend.set(true));
  }

  private openConfirmation({ succes, token, error }: OtpReply<TokenRecord[]>): void {
    if (succes === true) {
      // Each code works only once. If the user comes back, the boxes must be empty.
      this.boxes().show('');
      void this.navigation.navigateForward('/login-confirmation', { state: { data: token } });
      return;
    }
    void this.common.presentToast('toast.invalid_otp', 3000);
    if (error?.length) this.boxes().clear();
  }
}

const OtpPageModule: Routes = [{ path: '', component: OtpPage }];

export default OtpPageModule;
