import { Component, effect, inject, input, model, untracked } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { map } from 'rxjs';
import { assertSuccess } from '../../core/http/reply';
import { ListEnd } from '../../core/loading/list-end';
import { PagedList } from '../../core/lists/paged-list';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AssignmentProvider } from '../assignment.provider';
import { Assignment, pageOf } from '../records';
import { availableIds } from './choices';

/** Lets the user choose one assignment of the given subjects, or all of them. */
@Component({
  selector: 'assignment-select',
  imports: [IonItem, IonRadio, IonRadioGroup, ListEnd, TranslatorPipe],
  template: `
    <h2>{{ 'assignments.assignment' | translator }}</h2>
    @if (assignments.rows().length) {
      <ion-radio-group
        [value]="selection()?.[0] ?? ALL"
        (ionChange)="selection.set($event.detail.value === ALL ? null : [$event.detail.value])"
      >
        <ion-item>
          <ion-radio [value]="ALL">{{ 'filter.options.all' | translator }}</ion-radio>
        </ion-item>
        @for (assignment of assignments.rows(); track assignment.id) {
          <ion-item>
            <ion-radio [value]="assignment.id">{{ assignment.title }}</ion-radio>
          </ion-item>
        }
      </ion-radio-group>
    }
    <list-end
      emptyMessage="assignments.no_assignments_for_the_selected_subject."
      [list]="assignments"
    />
  `,
})
export class AssignmentSelectComponent {
  private readonly service = inject(AssignmentProvider);
  readonly subjectIds = input.required<Id[]>();
  readonly selection = model.required<Id[] | null>();
  readonly ALL = -1;

  readonly assignments = new PagedList<Assignment>(
    (page) =>
      this.service
        .getAssignments(page, 'all', { subject_id: this.subjectIds() })
        .pipe(map(assertSuccess), map(pageOf)),
    { forbidden: 'stay' },
  );

  constructor() {
    effect(() => {
      this.subjectIds();
      untracked(() => this.assignments.restart());
    });
    // If the stored choice is no longer in the list, the user can't see it. So it is removed.
    effect(() => {
      if (!this.assignments.ended()) return;
      const available = this.assignments.loaded();
      this.selection.update((chosen) =>
        chosen && availableIds(available, chosen).length ? chosen : null,
      );
    });
  }
}
