import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PasswordForm } from '../password-form';
import { SignInFrame } from '../sign-in-frame';

/** The sign-in with user name and password. */
@Component({
  selector: 'page-login-email',
  imports: [IonButton, IonRouterLink, PasswordForm, RouterLink, SignInFrame, TranslatorPipe],
  template: `
    <sign-in-frame [heading]="'login.title' | translator" [leave]="goback" contact>
      <h2>{{ 'login.sign_in_with_username' | translator }}</h2>
      <password-form>{{ 'login.login' | translator }}</password-form>
      <p class="or">{{ 'login.or' | translator }}</p>
      <ion-button expand="block" fill="outline" routerLink="/login">
        {{ 'login.sign_in_with_otp' | translator }}
      </ion-button>
    </sign-in-frame>
  `,
})
export class LoginEmailPage {
  private readonly navigation = inject(NavController);

  readonly goback = () => void this.navigation.navigateBack('/tutorial');
}

const LoginEmailPageModule: Routes = [{ path: '', component: LoginEmailPage }];

export default LoginEmailPageModule;
