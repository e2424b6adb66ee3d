import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ValueBox } from './value-box';

/** Stands for a field whose choices could not be loaded. */
@Component({
  selector: 'failed-field',
  imports: [IonButton, TranslatorPipe, ValueBox],
  template: `
    <value-box [label]="label()" [error]="'common.load_failed' | translator">
      <ion-button slot="end" fill="clear" (click)="retry.emit()">
        {{ 'common.retry' | translator }}
      </ion-button>
    </value-box>
  `,
})
export class FailedField {
  readonly label = input('');
  readonly retry = output();
}
