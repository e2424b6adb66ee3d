import { Component, inject, signal } from '@angular/core';
import { form, FormField, minLength, required } from '@angular/forms/signals';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { tap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { isSet } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { fieldStates } from '../../core/ui/field-states';
import { PageHeader } from '../../core/ui/page-header';
import { SendButton } from '../../core/loading/send-button';
import { AuthService, PasswordReply } from '../../core/user/auth.service';
import { UserService } from '../../core/user/user.service';
import { PasswordToggle } from '../password-toggle';
import { SignIn } from '../sign-in.service';

/**
 * Changes the password of the signed-in user. If the server demands a new password, users must choose one
 * before they can use the app. If they leave the page without a new password, they are signed out.
 */
@Component({
  selector: 'page-change-password',
  imports: [
    FormField,
    IonButton,
    IonContent,
    IonInput,
    PageHeader,
    PasswordToggle,
    SendButton,
    TranslatorPipe,
  ],
  providers: [fieldStates],
  templateUrl: './change-password.page.html',
})
export class ChangePasswordPage {
  private readonly auth = inject(AuthService);
  private readonly user = inject(UserService);
  private readonly signIn = inject(SignIn);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private mustChange = isSet(this.user.IsPasswordResetRequired());

  /** Whether the server demands a new password. Then the old one isn't needed. */
  readonly isReset = this.mustChange;
  readonly submission = new Submission();
  private readonly passwords = signal({ old_password: '', new_password: '' });
  readonly fields = form(this.passwords, (passwords) => {
    if (!this.isReset) required(passwords.old_password);
    required(passwords.new_password);
    minLength(passwords.new_password, 4);
  });

  readonly goback = () => {
    const address = this.mustChange ? '/tutorial' : '/tabs';
    this.signOutWithoutNewPassword();
    void this.navigation.navigateRoot(address, { replaceUrl: true });
  };

  /** Not in `ionViewWillLeave`, because the offline page may cover this page for a while. */
  ngOnDestroy(): void {
    this.signOutWithoutNewPassword();
  }

  private signOutWithoutNewPassword(): void {
    if (this.mustChange) this.user.logout();
    this.mustChange = false;
  }

  changePassword(): void {
    if (this.fields().invalid()) return;
    const { old_password, new_password } = this.passwords();
    const request = this.auth
      .resetPassword(this.isReset ? { new_password } : { old_password, new_password })
      // Not in `subscribe`: the old token isn't valid any more, even if the user has left the page.
      .pipe(tap((reply) => this.finish(reply)));
    this.submission
      .send(request, {
        loader: 'Loading',
        forbidden: 'root',
        toast: (_, status) => {
          if (status !== 403) return undefined;
          // If the last reply got lost, the server may have the new password, and refuse only the old token.
          return this.submission.unconfirmed() ? 'errors.session_expired' : 'toast.failed_password';
        },
      })
      .subscribe((reply) => {
        if (isChanged(reply)) this.goback();
      });
  }

  private finish(reply: PasswordReply): void {
    if (!isChanged(reply)) {
      const wrong = reply.description === 'invalid_username_or_password';
      const text = wrong ? 'toast.incorrect_password' : 'toast.failed_password';
      return void this.common.presentToast(text, 3000);
    }
    this.signIn.renew(reply.token);
    this.mustChange = isSet(reply.token.password_reset_required);
    void this.common.presentToast('toast.password_change', 3000);
  }
}

const isChanged = (reply: PasswordReply): reply is Required<PasswordReply> =>
  isSet(reply.succes) && !!reply.token;

const ChangePasswordPageModule: Routes = [{ path: '', component: ChangePasswordPage }];

export default ChangePasswordPageModule;
