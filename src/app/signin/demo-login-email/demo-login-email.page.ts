import { Component, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { AppSettings } from '../../core/settings/app-settings';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PasswordForm } from '../password-form';
import { SignInFrame } from '../sign-in-frame';

/** Signs in to a demo account of the build with one tap. Users can also type a user name and password. */
@Component({
  selector: 'page-demo-login-email',
  imports: [IonButton, PasswordForm, SignInFrame, TranslatorPipe],
  template: `
    <sign-in-frame [heading]="'demo_login_email.title' | translator" contact>
      <h2>{{ 'demo_login_email.try_as' | translator }}</h2>
      @for (account of accounts; track account.kind) {
        <ion-button
          expand="block"
          fill="outline"
          [disabled]="passwordForm().submission.sending()"
          (click)="doDemoLogin(account.username)"
        >
          {{ 'demo_login_email.' + account.kind | translator }}
        </ion-button>
      }
      <p class="or">{{ 'demo_login_email.or_sign_in_using' | translator }}</p>
      <password-form>{{ 'demo_login_email.title' | translator }}</password-form>
    </sign-in-frame>
  `,
})
export class DemoLoginEmailPage {
  readonly passwordForm = viewChild.required(PasswordForm);
  readonly accounts = [
    { kind: 'parent', username: AppSettings.DEMO_PARENT },
    { kind: 'student', username: AppSettings.DEMO_STUDENT },
    { kind: 'employee', username: AppSettings.DEMO_EMPLOYEE },
  ];

  doDemoLogin(username: string): void {
    const password = username + AppSettings.DEMO_PASSWORD_SUFFIX;
    void this.passwordForm().doLogin({ username, password });
  }
}

const DemoLoginEmailPageModule: Routes = [{ path: '', component: DemoLoginEmailPage }];

export default DemoLoginEmailPageModule;
