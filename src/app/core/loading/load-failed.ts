import { Component, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { cloudOfflineOutline } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';
import { ChosenChild } from '../user/chosen-child';

/**
 * Says that something could not be loaded, with a "Try again" button: `<load-failed (retry)="loadPage()" />`.
 * `<load-end>` and `<list-end>` show it by themselves.
 */
@Component({
  selector: 'load-failed',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <ion-icon [icon]="icon" aria-hidden="true" />
    <p role="alert">
      {{ 'common.load_failed' | translator }}
      @if (mayBeOfAnotherChild) {
        {{ 'common.other_child' | translator }}
      }
    </p>
    <ion-button fill="outline" (click)="retry.emit()">{{ 'common.retry' | translator }}</ion-button>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: var(--space-s);
      padding: var(--space-xl) var(--space-l);
      text-align: center;
    }
    ion-icon {
      padding: 20px;
      border-radius: 50%;
      font-size: 40px;
      color: var(--text-quiet);
      background: var(--sunken);
    }
  `,
})
export class LoadFailed {
  readonly retry = output();
  readonly icon = cloudOfflineOutline;
  readonly mayBeOfAnotherChild = inject(ChosenChild).mayBeAnother();
}
