/*
 * A dialog that lists the students of one assignment subject with a checkbox each and hands the
 * ticked ids back to whoever opened it. The loaded list and the ticks are separate: the ticks are
 * a set of ids that starts from `selectedAttendees`, and both checkbox handlers replace that set.
 * The box for all students is derived from the list and the set together. Saving is disabled until
 * the list is there, and the checkboxes are drawn only with it, so the handlers read the list
 * without a check.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { Dialog } from '../../core/feedback/modals';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { AssignmentProvider } from '../assignment.provider';
import { AssignmentSubject } from '../records';

/** Lets the teacher choose the students of an assignment. Closes with their ids, or with nothing if cancelled. */
@Component({
  selector: 'attendees-selection',
  imports: [
    EmptyState,
    IonButton,
    IonCheckbox,
    IonContent,
    IonItem,
    IonList,
    LoadEnd,
    MoreRows,
    PageHeader,
    TranslatorPipe,
  ],
  template: `
    <page-header
      closes
      [heading]="'assignments.attendees_select.title' | translator"
      [leave]="dismiss"
    >
      <ion-button slot="end" [disabled]="!students.value()" (click)="returnSelection()">
        {{ 'button.save' | translator }}
      </ion-button>
    </page-header>
    <ion-content>
      @if (students.value(); as all) {
        @if (all.length) {
          <h2>{{ 'assignments.attendees_select.subject:' | translator }} {{ subject().name }}</h2>
          <ion-list inset>
            <ion-item>
              <ion-checkbox
                [checked]="isSelectedAll()"
                (ionChange)="onChangeSelectAll($event.detail.checked)"
              >
                {{ 'assignments.attendees_select.all_students' | translator }}
              </ion-checkbox>
            </ion-item>
            @for (student of all.slice(0, more.count()); track student.id) {
              <ion-item>
                <ion-checkbox
                  [checked]="selected().has(student.id)"
                  (ionChange)="onSelect(student.id, $event.detail.checked)"
                >
                  <b dir="auto">{{ student.full_name }}</b>
                  <small>{{ student.admission_no }}</small>
                </ion-checkbox>
              </ion-item>
            }
          </ion-list>
        } @else {
          <empty-state [message]="'assignments.no_students' | translator" />
        }
        <more-rows #more [of]="all" />
      } @else {
        <load-end [of]="students" />
      }
    </ion-content>
  `,
  styles: `
    h2 {
      margin: var(--space-m) var(--space-m) 0;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    b,
    small {
      display: block;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 600;
      /* A name has the direction of its own language, but the alignment of the page. */
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
    small {
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
  `,
})
export class AttendeesSelectionComponent {
  private readonly service = inject(AssignmentProvider);
  readonly dialog = new Dialog<Id[]>();

  readonly subject = input.required<AssignmentSubject>();
  readonly selectedAttendees = input<Id[]>([]);

  readonly students = load({
    params: this.subject,
    stream: ({ id }) => this.service.getStudents(id),
    forbidden: 'stay',
  });
  /**
   * Can be overwritten by ticks like a plain signal, but a new value of `selectedAttendees`
   * replaces whatever was ticked before.
   */
  readonly selected = linkedSignal((): ReadonlySet<Id> => new Set(this.selectedAttendees()));
  /**
   * False while the list is loading. Ids that are not in the list don't matter: with students 1, 2
   * and 3, the set {1, 2, 3, 9} gives true and {1, 2} gives false.
   */
  readonly isSelectedAll = computed(
    () => !!this.students.value()?.every(({ id }) => this.selected().has(id)),
  );

  /**
   * An arrow function, because the template hands it to the header as a value and `this` must
   * still be the component.
   */
  readonly dismiss = () => this.dialog.close();

  onSelect(id: Id, isSelected: boolean): void {
    this.selected.update((selected) => {
      // The set is copied because a signal that gets the same object back sees no change, and the
      // checkboxes would not update.
      const changed = new Set(selected);
      if (isSelected) changed.add(id);
      else changed.delete(id);
      return changed;
    });
  }

  onChangeSelectAll(isSelected: boolean): void {
    // Takes the ids of the whole list, including the rows that `more` does not show yet. Clearing
    // the box empties the set completely.
    const ids = isSelected ? this.students.value()!.map(({ id }) => id) : [];
    this.selected.set(new Set(ids));
  }

  /** Keeps the order of the list. Students who are no longer in the list are left out. */
  returnSelection(): void {
    const ids = this.students.value()!.map(({ id }) => id);
    // With the list 4, 7, 9 and the set {9, 4, 12}, the result is [4, 9]. If nobody is ticked, the
    // result is an empty array, which the opener can tell from a cancelled dialog.
    this.dialog.close(ids.filter((id) => this.selected().has(id)));
  }
}
