/*
 * Loads the groups of an audience, and then the members of the chosen group, as a chain of
 * signals: `audience` leads to `groups`, `groups` to `chosen`, and `chosen` to `members`. A change
 * at one step renews the steps after it, so a new audience also replaces the chosen group and its
 * members. A tap on a member passes through the contact list to `pick`.
 */
import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AUDIENCES } from '../audiences';
import { MessageService } from '../message.service';
import { RecipientProfile, RecipientType } from '../models';
import { ContactList } from './contact-list';

/**
 * The keys are the values of `RecipientType`. With `as const`, the values keep their literal
 * types, which the `line` input of the contact list requires.
 */
const LINES = { employees: 'tagLine', students: 'batch', parents: 'children' } as const;
/**
 * The role for contacts whose profile has none: the contact list prefers `profile.role` if it is
 * there. Parents get the role 'guardian'.
 */
const ROLES = { employees: 'employee', students: 'student', parents: 'guardian' };

/** Lets the user choose a department or a class, and shows its members. */
@Component({
  selector: 'group-members',
  imports: [ContactList, IonListHeader, IonSelect, IonSelectOption, LoadEnd, TranslatorPipe],
  template: `
    <ion-select
      labelPlacement="stacked"
      interface="alert"
      [label]="
        (audience() === 'employees' ? 'new_message.department' : 'new_message.course-batch')
          | translator
      "
      [okText]="'button.ok' | translator"
      [cancelText]="'new_message.cancel' | translator"
      [value]="chosen()"
      (ionChange)="chosen.set($event.detail.value)"
    >
      @for (group of groups.value(); track group) {
        <ion-select-option [value]="group">{{ group.title }}</ion-select-option>
      }
    </ion-select>
    <ion-list-header>{{ 'new_message.' + audience() | translator }}</ion-list-header>
    @if (members.value(); as people) {
      <contact-list [contacts]="people" [line]="line()" (pick)="pick.emit($event)" />
    }
    <load-end [of]="members.value() ? members : [groups, members]" />
  `,
  styles: `
    ion-select {
      margin-inline: var(--space-m);
      width: auto;
    }
  `,
})
export class GroupMembers {
  private readonly service = inject(MessageService);

  readonly audience = input.required<RecipientType>();
  readonly pick = output<RecipientProfile>();
  protected readonly line = computed(() => LINES[this.audience()]);

  protected readonly groups = load({
    params: this.audience,
    stream: (audience) => AUDIENCES[audience].loadGroups(this.service),
    forbidden: 'stay',
  });
  /**
   * Starts with the first group, and the user's choice overwrites it through `set`. When `groups`
   * gets a new value, the choice is dropped and the first group of the new list is chosen. With an
   * empty list, or before the groups arrive, it is undefined.
   */
  protected readonly chosen = linkedSignal(() => this.groups.value()?.[0]);
  protected readonly members = load({
    params: this.chosen,
    // Wraps each person in the shape that the contact list expects. For the audience 'students', a
    // person `p` becomes `{ profile: p, role: 'student' }`.
    stream: ({ groupId }) =>
      AUDIENCES[this.audience()]
        .loadMembers(this.service, groupId)
        .pipe(
          map((people) => people.map((profile) => ({ profile, role: ROLES[this.audience()] }))),
        ),
    forbidden: 'stay',
  });
}
