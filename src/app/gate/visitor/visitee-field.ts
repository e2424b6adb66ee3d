import { Component, inject, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { close } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { OwnField, ownField } from '../../core/ui/plain-form';
import { ValueBox } from '../forms/value-box';
import { GatePersonData } from '../people/people';
import { ChoosePersonPage } from './choose-person.page';

/** The employee whom the visitor wants to see. */
@Component({
  selector: 'visitee-field',
  imports: [IonButton, IonIcon, JoinedPipe, TranslatorPipe, ValueBox],
  providers: [ownField(() => VisiteeField)],
  template: `
    <value-box [label]="'add_visitor.person_to_visit' | translator" [error]="errorText()">
      {{ [value()?.fullName, value()?.batchName] | joined }}
      <ion-button slot="end" fill="clear" (click)="value() ? value.set(null) : choose()">
        @if (value()) {
          <ion-icon [icon]="closeIcon" [attr.aria-label]="'user_visit.remove' | translator" />
        } @else {
          {{ 'user_visit.choose' | translator }}
        }
      </ion-button>
    </value-box>
  `,
})
export class VisiteeField implements OwnField<GatePersonData | null> {
  private readonly modals = inject(Modals);

  readonly value = model<GatePersonData | null>(null);
  readonly errorText = model<string>();
  readonly touch = output();
  protected readonly closeIcon = close;

  protected async choose(): Promise<void> {
    const person = await this.modals.ask(ChoosePersonPage);
    if (person) this.value.set(person);
    this.touch.emit();
  }
}
