import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { UserPicture } from '../../core/ui/user-picture';
import { accountsOf } from '../../core/user/accounts';
import { TokenRecord } from '../../core/user/auth.service';
import { SignInFrame } from '../sign-in-frame';
import { SignIn, StoredLogin } from '../sign-in.service';

/** Shows the accounts that belong to the code. Stores nothing on the phone until the user confirms. */
@Component({
  selector: 'page-login-confirmation',
  imports: [
    IonButton,
    IonCard,
    IonRouterLink,
    RouterLink,
    SignInFrame,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './login-confirmation.page.html',
  styleUrl: './login-confirmation.page.css',
})
export class LoginConfirmationPage {
  private readonly signIn = inject(SignIn);

  readonly tokens = (inject(Location).getState() as { data?: TokenRecord[] }).data ?? [];
  readonly accounts = accountsOf(this.tokens.map((token) => new StoredLogin(token))).filter(
    ({ role }) => ['employee', 'student', 'guardian'].includes(role),
  );

  gotoHome(): void {
    void this.signIn.enter(this.tokens);
  }
}

const LoginConfirmationPageModule: Routes = [{ path: '', component: LoginConfirmationPage }];

export default LoginConfirmationPageModule;
