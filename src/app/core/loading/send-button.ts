import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/**
 * The button that sends a form. While the request is in flight, it is disabled and shows a spinner:
 * `<send-button [sending]="submission.sending()" (send)="save()">Save</send-button>`
 *
 * Inside a `<form>`, leave out `(send)`, so that the Enter key works too:
 * `<form novalidate (submit)="$event.preventDefault(); save()">`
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
