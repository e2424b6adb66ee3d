import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Dialog } from '../../core/feedback/modals';
import { assertSuccessFlag } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { withLatinDigits } from '../../core/texts/digits';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { GateManagementService } from '../gate-management.service';

/** The result of the dialog after a correct code. */
export interface VerifiedNumber {
  mobile: string;
  secret: string;
  otp: string;
  isVerified: true;
}

/** Asks for the code that the server has sent to the visitor's phone. */
@Component({
  selector: 'page-otp-modal',
  imports: [IonButton, IonInput, TranslatorPipe],
  host: { class: 'dialog' },
  styleUrl: '../../core/ui/dialog.css',
  template: `
    <h2>{{ 'otp_modal.title' | translator }}</h2>
    <form novalidate (submit)="$event.preventDefault(); submitOtp()">
      <ion-input
        class="mandatory"
        labelPlacement="stacked"
        readonly
        [label]="'otp_modal.mobile_number' | translator"
        [value]="mobile()"
      />
      <ion-input
        class="mandatory"
        labelPlacement="stacked"
        inputmode="numeric"
        autocomplete="off"
        [label]="'otp_modal.otp' | translator"
        [value]="otp()"
        (ionInput)="otp.set($event.detail.value ?? '')"
      />
      <ion-button fill="clear" [disabled]="submission.sending()" (click)="resendOtp()">
        {{ 'otp_modal.resend_otp' | translator }}
      </ion-button>
      <footer>
        <ion-button fill="clear" (click)="dialog.close()">
          {{ 'button.cancel' | translator }}
        </ion-button>
        <ion-button type="submit" [disabled]="!mobile() || !otp() || submission.sending()">
          {{ 'button.proceed' | translator }}
        </ion-button>
      </footer>
    </form>
  `,
})
export class OtpModalPage {
  private readonly service = inject(GateManagementService);
  private readonly common = inject(CommonService);
  readonly dialog = new Dialog<VerifiedNumber>();

  readonly mobile = input('');
  /** Identifies the first code. Each new code has a new secret. */
  readonly secret = input('');
  private readonly latestSecret = linkedSignal(() => this.secret());
  readonly otp = signal('');
  readonly submission = new Submission();

  resendOtp(): void {
    this.submission
      .send(this.service.resendOtp(this.mobile(), this.latestSecret()).pipe(map(assertSuccessFlag)))
      .subscribe(({ mobile_otp }) => {
        this.latestSecret.update((secret) => mobile_otp?.otp_secret ?? secret);
        void this.common.presentToast('toast.otp_sent', 2000);
      });
  }

  submitOtp(): void {
    const code = {
      mobile: this.mobile(),
      secret: this.latestSecret(),
      otp: withLatinDigits(this.otp()),
    };
    this.submission
      .send(
        this.service.verifyOtp(code.mobile, code.secret, code.otp).pipe(map(assertSuccessFlag)),
        { refused: 'toast.otp_verification_failed' },
      )
      .subscribe(() => {
        void this.common.presentToast('toast.otp_verified', 2000);
        this.dialog.close({ ...code, isVerified: true });
      });
  }
}
