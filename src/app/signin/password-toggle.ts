import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { eye, eyeOff } from 'ionicons/icons';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/**
 * Lets the user see the password: `<ion-input type="password"><password-toggle slot="end" /></ion-input>`.
 * The UI kit has a button for this, too, but screen readers always read its name in English.
 */
@Component({
  selector: 'password-toggle',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <ion-button
      fill="clear"
      shape="round"
      [attr.aria-label]="'login.show_password' | translator"
      [attr.aria-pressed]="shown()"
      (pointerdown)="$event.preventDefault()"
      (click)="toggle()"
    >
      <ion-icon slot="icon-only" aria-hidden="true" [icon]="shown() ? icons.eye : icons.eyeOff" />
    </ion-button>
  `,
})
export class PasswordToggle {
  private readonly field = inject(IonInput);
  readonly icons = { eye, eyeOff };
  readonly shown = signal(false);

  toggle(): void {
    this.shown.update((shown) => !shown);
    this.field.type = this.shown() ? 'text' : 'password';
  }
}
