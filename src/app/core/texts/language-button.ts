import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { language } from 'ionicons/icons';
import { AppSettings } from '../settings/app-settings';
import { SwitchLanguage } from './switch-language';
import { TranslatorPipe } from './translator.pipe';

addIcons({ language });

/**
 * A button that changes the language, in the upper corner of a page without a bar: `<language-button />`. On a
 * new phone, it opens the choice by itself once.
 */
@Component({
  selector: 'language-button',
  imports: [IonButton, IonIcon, SwitchLanguage, TranslatorPipe],
  template: `
    @if (isShown) {
      <ion-button
        fill="clear"
        switchLanguage
        offerOnce
        [attr.aria-label]="'side_menu.switch_language' | translator"
      >
        <ion-icon slot="icon-only" name="language" />
      </ion-button>
    }
  `,
  styles: `
    ion-button {
      position: absolute;
      inset-block-start: var(--ion-safe-area-top);
      inset-inline-end: 0;
      margin: var(--space-xs);
      --color: #ffffff;
      --background: rgb(0 0 0 / 35%);
      --border-radius: 50%;
      --padding-start: 0;
      --padding-end: 0;
      width: var(--touch);
    }
    ion-icon {
      font-size: 24px;
    }
  `,
})
export class LanguageButton {
  readonly isShown = AppSettings.INAPP_LANGUAGE_SWITCHING;
}
