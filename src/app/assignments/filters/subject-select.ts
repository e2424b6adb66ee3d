/*
 * Loads the subjects and connects them to a `subject-list`, which does the display and the
 * choosing. The chosen ids pass from `selection` to the list, and each change comes back as a new
 * `selection` object.
 */
import { Component, inject, input, model } from '@angular/core';
import { map, tap } from 'rxjs';
import { load } from '../../core/loading/load';
import { listOf } from '../../core/http/reply';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AssignmentProvider } from '../assignment.provider';
import { Choices, availableIds } from './choices';
import { SubjectList } from './subject-list';

/** Lets the user choose one or more of their own subjects. */
@Component({
  selector: 'subject-select',
  imports: [SubjectList, TranslatorPipe],
  template: `
    <subject-list
      [subjects]="subjects"
      [isMultiSelect]="isMultiSelect()"
      [selected]="selection().selectedSubjects"
      (selectedChange)="selection.set({ selectedSubjects: $event })"
    >
      <p>{{ 'subjects.no_subjects' | translator }}</p>
    </subject-list>
  `,
})
export class SubjectSelectComponent {
  private readonly service = inject(AssignmentProvider);
  readonly isMultiSelect = input.required<boolean>();
  readonly selection = model.required<Choices['subject']>();

  /**
   * When the reply arrives, the chosen ids pass through `availableIds` together with the loaded
   * subjects, and the result is written back. So `selection` is set after each successful load,
   * even if the user has touched nothing.
   */
  readonly subjects = load({
    stream: () =>
      this.service.getSubjects().pipe(
        map(listOf('subjects')),
        tap((subjects) =>
          this.selection.update(({ selectedSubjects }) => ({
            selectedSubjects: availableIds(subjects, selectedSubjects),
          })),
        ),
      ),
    forbidden: 'stay',
  });
}
