import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatorPipe } from '../texts/translator.pipe';

/** Stands where something could not be loaded, and lets the user try again. */
@Component({
  selector: 'load-failed',
  imports: [IonButton, TranslatorPipe],
  template: `
    <p role="alert">{{ 'common.load_failed' | translator }}</p>
    <ion-button fill="outline" (click)="retry.emit()">{{ 'common.retry' | translator }}</ion-button>
  `,
  styles: ':host { display: block; padding: var(--space-l); text-align: center }',
})
export class LoadFailed {
  readonly retry = output();
}
