import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Dialog } from '../../core/feedback/modals';
import { load } from '../../core/loading/load';
import { SendButton } from '../../core/loading/send-button';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ListField } from '../people/list-field';
import { GatePersonData, PersonInGroup, withGroup, withPerson } from '../people/people';
import { PeopleSearch } from '../people/people-search';
import { PersonField } from '../people/person-field';

/** Finds the employee whom somebody comes to see. Closes with him, or with nothing. */
@Component({
  selector: 'page-choose-person',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    ListField,
    PersonField,
    SendButton,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'add_visitor.person_to_visit' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="dialog.close(choice().name.person)">{{
            'add_visitor.close' | translator
          }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding">
      @let department = 'add_visitor.department' | translator;
      @let person = 'add_visitor.person_to_visit' | translator;
      <list-field
        [label]="department"
        [list]="departments"
        [value]="choice().batch"
        [error]="
          isLeft('batch') && !choice().batch
            ? ('add_visitor.errors.select' | translator: { field: department })
            : undefined
        "
        (touch)="left.set([...left(), 'batch'])"
        (valueChange)="choice.set(withGroup(choice(), $event))"
      />
      <person-field
        kind="employee"
        [mandatory]="true"
        [label]="person"
        [placeholder]="'add_visitor.type_search' | translator"
        [group]="choice().batch"
        [value]="choice().name"
        [error]="
          isLeft('name') && !choice().name.person
            ? ('add_visitor.errors.select' | translator: { field: person })
            : undefined
        "
        (touch)="left.set([...left(), 'name'])"
        (valueChange)="choice.set(withPerson(choice(), $event))"
      />
      <send-button (send)="proceed()">{{ 'button.proceed' | translator }}</send-button>
    </ion-content>
  `,
})
export class ChoosePersonPage {
  private readonly search = inject(PeopleSearch);
  readonly dialog = new Dialog<GatePersonData>();

  readonly departments = load({
    stream: () => this.search.loadGroups('employee'),
    forbidden: 'stay',
  });
  readonly choice = signal<PersonInGroup>({ name: { text: '' }, batch: null });
  /** Fields that say what is missing: the user has left them, or tapped "Proceed" too early. */
  protected readonly left = signal<(keyof PersonInGroup)[]>([]);
  protected readonly isLeft = (field: keyof PersonInGroup) => this.left().includes(field);
  protected readonly withGroup = withGroup;
  protected readonly withPerson = withPerson;

  protected proceed(): void {
    this.left.set(['batch', 'name']);
    const { name, batch } = this.choice();
    if (name.person && (batch || this.departments.error())) this.dialog.close(name.person);
  }
}
