/*
 * Combines a list of departments with a search for employees in one dialog form. The chosen
 * department is passed to the person field as its group, and the field puts the person it finds
 * into `name.person`. `proceed` checks both fields before it closes the dialog, while the close
 * button hands over whatever person is chosen at that moment, without a check.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Dialog } from '../../core/feedback/modals';
import { load } from '../../core/loading/load';
import { SendButton } from '../../core/loading/send-button';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { Entry, PlainForm } from '../../core/ui/plain-form';
import { GatePersonData, matchPersonAndGroup, optionsFor, PersonInGroup } from '../people/people';
import { PeopleSearch } from '../people/people-search';
import { PersonField } from '../people/person-field';

/** Finds the employee whom a visitor wants to see. Closes with the employee, or with undefined. */
@Component({
  selector: 'page-choose-person',
  imports: [
    ChoiceField,
    Entry,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    PersonField,
    SendButton,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'add_visitor.person_to_visit' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="dialog.close(form.values().name.person)">{{
            'add_visitor.close' | translator
          }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding">
      <choice-field
        entry="batch"
        [of]="form"
        label="add_visitor.department"
        [list]="departments"
        [options]="optionsFor(departments.value())"
      />
      <person-field
        entry="name"
        [of]="form"
        kind="employee"
        [label]="'add_visitor.person_to_visit' | translator"
        [placeholder]="'add_visitor.type_search' | translator"
        [group]="form.values().batch"
      />
      <send-button (send)="proceed()">{{ 'button.proceed' | translator }}</send-button>
    </ion-content>
  `,
})
export class ChoosePersonPage {
  private readonly search = inject(PeopleSearch);
  readonly dialog = new Dialog<GatePersonData>();

  /**
   * Used twice: the department field shows this list, and the check of the form looks at its
   * error. The kind `employee` has to match the kind of the person field, or the groups would not
   * fit the people.
   */
  readonly departments = load({
    stream: () => this.search.loadGroups('employee'),
    forbidden: 'stay',
  });
  private readonly texts = inject(Texts);
  /**
   * Typed text alone is not enough, since the check wants `name.person`, which is missing at the
   * start. With the list loaded and both fields empty, both get a message. If loading failed, only
   * the name does.
   */
  protected readonly form = new PlainForm<PersonInGroup>(
    () => ({ name: { text: '' } }),
    ({ name, batch }) => ({
      // If the departments failed to load, the user can't choose one.
      batch: batch || this.departments.error() ? undefined : this.errorFor('department'),
      name: name.person ? undefined : this.errorFor('person_to_visit'),
    }),
    () => true,
    matchPersonAndGroup,
  );
  /**
   * A template can reach only members of its class, so the imported function is made one.
   */
  protected readonly optionsFor = optionsFor;

  /**
   * Looks up two texts: first the name of the field, such as `add_visitor.department`, then the
   * sentence into which that name is inserted.
   */
  private errorFor(field: string): string {
    const name = this.texts.get(`add_visitor.${field}`);
    return this.texts.get('add_visitor.errors.select', { field: name });
  }

  protected proceed(): void {
    // After a successful check `person` is set, so this way out never closes with undefined.
    if (this.form.check()) this.dialog.close(this.form.values().name.person);
  }
}
