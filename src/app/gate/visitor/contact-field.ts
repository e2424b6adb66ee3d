import { Component, computed, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { checkmarkCircle } from 'ionicons/icons';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Modals } from '../../core/feedback/modals';
import { assertSuccessFlag } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { OwnField, ownField } from '../../core/ui/plain-form';
import { digitsOf } from '../forms/rows';
import { GateManagementService } from '../gate-management.service';
import { OtpModalPage } from './otp-modal.page';

/** The mobile number of a visitor. The visitor can verify it with a code. Each change needs a new code. */
@Component({
  selector: 'contact-field',
  imports: [Faulty, IonButton, IonIcon, IonInput, TranslatorPipe],
  providers: [ownField(() => ContactField)],
  template: `
    <ion-input
      type="tel"
      labelPlacement="stacked"
      [class.certain]="isVerified()"
      [faulty]="!!errorText()"
      [errorText]="errorText()"
      [value]="value()"
      (ionInput)="value.set($event.detail.value ?? '')"
      (ionBlur)="touch.emit()"
    >
      <div slot="label">
        {{ label() }}
        @if (isVerified()) {
          <ion-icon [icon]="checkmarkCircle" aria-hidden="true" />
        }
      </div>
    </ion-input>
    @if (canVerify() && !isVerified()) {
      <ion-button [disabled]="!isNumber() || submission.sending()" (click)="sendOTP()">
        {{ 'user_visit.get_otp' | translator }}
      </ion-button>
    }
  `,
  styleUrl: '../people/person-field.css',
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: var(--space-s);
      margin-block: var(--space-m);
    }
    ion-input {
      flex: 1 1 9rem;
      width: auto;
      margin-block: 0 !important;
    }
    ion-button {
      min-height: 3.75rem;
      margin: 0;
    }
  `,
})
export class ContactField implements OwnField<string | null> {
  private readonly service = inject(GateManagementService);
  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);

  readonly value = model<string | null>(null);
  readonly verifiedNumber = model('');
  readonly canVerify = input(false);
  readonly label = input('');
  readonly errorText = model<string>();
  readonly touch = output();

  protected readonly isVerified = computed(() =>
    isVerifiedNumber(this.value(), this.verifiedNumber()),
  );
  protected readonly isNumber = computed(() => /^\d+$/.test(digitsOf(this.value())));
  protected readonly submission = new Submission();
  protected readonly checkmarkCircle = checkmarkCircle;

  protected sendOTP(): void {
    const mobile = digitsOf(this.value());
    this.submission
      .send(this.service.sendOtp(mobile).pipe(map(assertSuccessFlag)), { loader: 'loading' })
      .subscribe(({ mobile_otp }) => {
        void this.common.presentToast('toast.otp_sent', 2000);
        void this.verifyOTP(mobile, mobile_otp?.otp_secret ?? '');
      });
  }

  private async verifyOTP(mobile: string, secret: string): Promise<void> {
    const verified = await this.modals.ask(OtpModalPage, { mobile, secret });
    if (!verified) return;
    this.value.set(verified.mobile);
    this.verifiedNumber.set(verified.mobile);
  }
}

export const isVerifiedNumber = (number: unknown, verifiedNumber: string): boolean =>
  !!verifiedNumber && digitsOf(number) === verifiedNumber;
