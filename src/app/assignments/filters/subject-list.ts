/*
 * Shows loaded subjects as checkboxes or as radio buttons and writes the chosen ids to the
 * `selected` model. The rows on the page are limited by the count of `more-rows`, but the checkbox
 * for all subjects and `select` work with the ids of the whole list, including rows that are not
 * shown yet. While there is no value, the template shows `load-end` instead.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, model } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { MoreRows } from '../../core/lists/more-rows';
import { Loaded } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AssignmentSubject } from '../records';

/** Lets the user choose one or more subjects. If the list is empty, it shows the content of the element. */
@Component({
  selector: 'subject-list',
  imports: [
    IonCheckbox,
    IonItem,
    IonRadio,
    IonRadioGroup,
    LoadEnd,
    MoreRows,
    NgTemplateOutlet,
    TranslatorPipe,
  ],
  template: `
    @if (subjects().value(); as all) {
      @if (!all.length) {
        <ng-content />
      } @else {
        <h2>{{ 'subjects.title' | translator }}</h2>
        @if (isMultiSelect()) {
          <ion-item>
            <ion-checkbox
              [checked]="isAllSelected()"
              (ionChange)="selected.set($event.detail.checked ? ids() : [])"
            >
              {{ 'filter.options.all' | translator }}
            </ion-checkbox>
          </ion-item>
          @for (subject of all.slice(0, more.count()); track subject.id) {
            <ion-item>
              <ion-checkbox
                [checked]="selected().includes(subject.id)"
                (ionChange)="select(subject.id, $event.detail.checked)"
              >
                <ng-container [ngTemplateOutlet]="name" [ngTemplateOutletContext]="{ subject }" />
              </ion-checkbox>
            </ion-item>
          }
        } @else {
          <ion-radio-group
            [value]="selected()[0]"
            (ionChange)="selected.set([$event.detail.value])"
          >
            @for (subject of all.slice(0, more.count()); track subject.id) {
              <ion-item>
                <ion-radio [value]="subject.id">
                  <ng-container [ngTemplateOutlet]="name" [ngTemplateOutletContext]="{ subject }" />
                </ion-radio>
              </ion-item>
            }
          </ion-radio-group>
        }
      }
      <more-rows #more [of]="all" />
    } @else {
      <load-end [of]="subjects()" />
    }
    <ng-template #name let-subject="subject">
      {{ subject.name }}
      @if (subject.batch_name && showsClassNames()) {
        <small>(&nbsp;{{ subject.batch_name }}&nbsp;)</small>
      }
    </ng-template>
  `,
  styles: `
    small {
      color: var(--text-quiet);
    }
  `,
})
export class SubjectList {
  /**
   * Takes the loader itself and not its rows, because the template has to tell a missing value
   * from an empty list.
   */
  readonly subjects = input.required<Loaded<AssignmentSubject[]>>();
  readonly isMultiSelect = input.required<boolean>();
  /**
   * With radio buttons, a choice replaces the whole list with one id, and only the first id is
   * shown as chosen.
   */
  readonly selected = model.required<Id[]>();

  /**
   * Follows the order of the loaded list, and is empty as long as nothing is loaded.
   */
  readonly ids = computed(
    () =>
      this.subjects()
        .value()
        ?.map(({ id }) => id) ?? [],
  );
  /**
   * Checks that no listed id is missing, so order and additional ids in `selected` do not matter.
   * `every` is also true for an empty list, but the template shows this checkbox only if there are
   * subjects.
   */
  readonly isAllSelected = computed(() => this.ids().every((id) => this.selected().includes(id)));

  /** The name of the class is not useful if all subjects belong to the same class. */
  readonly showsClassNames = computed(
    () =>
      !this.isMultiSelect() ||
      new Set(
        this.subjects()
          .value()
          ?.map(({ batch_name }) => batch_name),
      ).size > 1,
  );

  /** Keeps the chosen ids in the order of the list. */
  select(id: Id, isSelected: boolean): void {
    // Filters the full list instead of appending the id. With the ids [4, 7, 9] and [9] selected,
    // checking 4 gives [4, 9] and not [9, 4]. This matters to code that compares id lists by their
    // order, as the filter page does. Selected ids that are not in the list are dropped by this
    // step.
    this.selected.set(
      this.ids().filter((subjectId) =>
        subjectId === id ? isSelected : this.selected().includes(subjectId),
      ),
    );
  }
}
