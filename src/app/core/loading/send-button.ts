import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/**
 * The button that ends a form. While its request runs it shows so and is deaf.
 * `<send-button [sending]="saving()" (send)="save()">Save</send-button>`
 * In a `<form>` it submits: listen to the form's `ngSubmit` there, so that the Enter key works too.
 */
@Component({
  selector: 'send-button',
  imports: [IonButton, IonSpinner],
  template: `
    <ion-button
      type="submit"
      expand="block"
      [disabled]="sending() || disabled()"
      [attr.aria-busy]="sending()"
      (click)="send.emit()"
    >
      @if (sending()) {
        <ion-spinner slot="start" name="crescent" />
      }
      <ng-content />
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-spinner {
      width: 1.25em;
      height: 1.25em;
      margin-inline-end: var(--space-s);
    }
  `,
})
export class SendButton {
  readonly sending = input(false);
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly send = output();
}
