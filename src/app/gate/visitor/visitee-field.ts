import { Component, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { close } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ValueBox } from '../forms/value-box';
import { GatePersonData } from '../people/people';
import { ChoosePersonPage } from './choose-person.page';

/** The employee whom a visitor comes to see. */
@Component({
  selector: 'visitee-field',
  imports: [IonButton, IonIcon, JoinedPipe, TranslatorPipe, ValueBox],
  template: `
    <value-box
      [label]="'add_visitor.person_to_visit' | translator"
      [mandatory]="mandatory()"
      [error]="error()"
    >
      {{ [person()?.fullName, person()?.batchName] | joined }}
      <ion-button slot="end" fill="clear" (click)="person() ? person.set(null) : choose()">
        @if (person()) {
          <ion-icon [icon]="closeIcon" [attr.aria-label]="'user_visit.remove' | translator" />
        } @else {
          {{ 'user_visit.choose' | translator }}
        }
      </ion-button>
    </value-box>
  `,
})
export class VisiteeField {
  private readonly modals = inject(Modals);

  readonly person = model<GatePersonData | null>(null);
  readonly mandatory = input(false);
  readonly error = input<string>();
  readonly touch = output();
  protected readonly closeIcon = close;

  protected async choose(): Promise<void> {
    const person = await this.modals.ask(ChoosePersonPage);
    if (person) this.person.set(person);
    this.touch.emit();
  }
}
