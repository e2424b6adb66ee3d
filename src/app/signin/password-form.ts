import { Component, inject, signal } from '@angular/core';
import { form, FormField, required, submit } from '@angular/forms/signals';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../core/feedback/common.service';
import { Submission } from '../core/loading/submission';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { fieldStates } from '../core/ui/field-states';
import { SendButton } from '../core/loading/send-button';
import { AuthService, SignInReply } from '../core/user/auth.service';
import { PasswordToggle } from './password-toggle';
import { refusalToast } from './refusal-toast';
import { SignIn } from './sign-in.service';

/** Signs in with user name and password: `<password-form>Text of the button</password-form>`. */
@Component({
  selector: 'password-form',
  imports: [FormField, IonInput, PasswordToggle, SendButton, TranslatorPipe],
  providers: [fieldStates],
  template: `
    <form novalidate (submit)="$event.preventDefault(); doLogin()">
      <ion-input
        name="username"
        labelPlacement="stacked"
        autocomplete="username"
        autocapitalize="off"
        enterkeyhint="next"
        [label]="'login.username' | translator"
        [errorText]="'login.username_is_required' | translator"
        [formField]="fields.username"
      />
      <ion-input
        name="password"
        type="password"
        labelPlacement="stacked"
        autocomplete="current-password"
        enterkeyhint="go"
        [label]="'login.password' | translator"
        [errorText]="'login.password_is_required' | translator"
        [formField]="fields.password"
      >
        <password-toggle slot="end" />
      </ion-input>
      <send-button [sending]="submission.sending()"><ng-content /></send-button>
    </form>
  `,
})
export class PasswordForm {
  private readonly auth = inject(AuthService);
  private readonly signIn = inject(SignIn);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);

  readonly submission = new Submission();
  private readonly submitted = signal(false);
  private readonly account = signal({ username: '', password: '' });
  readonly fields = form(this.account, (account) => {
    required(account.username, { when: () => this.submitted() });
    required(account.password, { when: () => this.submitted() });
  });
  private loginErrorString = 'toast.login_failed';

  /** Signs in with the values of the fields. If `account` is given, fills the fields with it first. */
  async doLogin(account?: { username: string; password: string }): Promise<void> {
    if (account) this.account.set(account);
    this.submitted.set(true);
    await submit(this.fields, {
      action: () => Promise.resolve(this.send()),
      onInvalid: () => void this.common.presentToast('toast.enter_credentials', 3000),
    });
  }

  private send(): void {
    const { username, password } = this.account();
    this.submission
      .send(this.auth.getTokenByUsernameAndPassword(username, password), {
        loader: 'Validating credentials',
        forbidden: 'replace',
        toast: refusalToast,
      })
      .subscribe((reply) => this.open(reply));
  }

  private open(reply: SignInReply): void {
    if (reply.success === true && reply.status === 'login_success')
      void this.signIn.enter([reply.token!], true);
    else if (reply.success === true && reply.status === 'otp_required')
      void this.navigation.navigateForward('/two-factor-login-page', { state: { otpData: reply } });
    else {
      if (reply.code === 'no_delivery_method') this.loginErrorString = 'toast.no_delivery_method';
      else if (reply.status === 'error' && reply.message) this.loginErrorString = reply.message;
      void this.common.presentToast(this.loginErrorString, 3000);
    }
  }
}
