import { Component, computed, inject, input, model } from '@angular/core';
import { map, tap } from 'rxjs';
import { load } from '../../core/loading/load';
import { listOf } from '../../core/http/reply';
import { BatchProvider } from '../../core/school/batch.provider';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { AssignmentSubject } from '../records';
import { ALL_BATCHES, BatchRecord, Choices, availableIds } from './choices';
import { SubjectList } from './subject-list';

/** Lets the user choose a class and some of its subjects. */
@Component({
  selector: 'batch-subject-select',
  imports: [ChoiceField, SubjectList, TranslatorPipe],
  template: `
    <choice-field
      label="subjects_list.batch"
      [list]="batches"
      [options]="options()"
      [value]="selectedIndex()"
      (valueChange)="chooseBatch(batches.value()![+$event!])"
    />
    <subject-list
      [subjects]="subjects"
      [isMultiSelect]="isMultiSelect()"
      [selected]="selection().selectedSubjects"
      (selectedChange)="selection.set({ ...selection(), selectedSubjects: $event })"
    >
      @if (selection().selectedBatch.id !== null) {
        <p>{{ 'subjects.no_subjects' | translator }}</p>
      }
    </subject-list>
  `,
})
export class BatchSubjectSelectComponent {
  private readonly provider = inject(BatchProvider);
  private readonly texts = inject(Texts);
  readonly isMultiSelect = input.required<boolean>();
  readonly selection = model.required<Choices['batch_subject']>();

  readonly batches = load({
    stream: () =>
      this.provider.loadAllBatches().pipe(
        map((reply) => [ALL_BATCHES, ...(listOf('batches')(reply) as BatchRecord[])]),
        tap((batches) => {
          const { id } = this.selection().selectedBatch;
          if (!batches.some((batch) => batch.id === id)) this.chooseBatch(ALL_BATCHES);
        }),
      ),
    forbidden: 'stay',
  });
  /** Their ids are their indexes in the list, because the entry "All" has no id. */
  readonly options = computed(() =>
    this.batches.value()?.map(({ id, full_name }, index) => ({
      id: index,
      name: id === null ? this.texts.get('filter.options.all') : full_name,
    })),
  );
  readonly selectedIndex = computed(() =>
    this.batches.value()?.findIndex(({ id }) => id === this.selection().selectedBatch.id),
  );
  readonly subjects = load({
    params: () => this.selection().selectedBatch,
    stream: ({ id }) =>
      this.provider.loadBatchSubjects(id).pipe(
        map((reply) => listOf('subjects')(reply) as AssignmentSubject[]),
        tap((subjects) =>
          this.selection.update((choice) => ({
            ...choice,
            selectedSubjects: availableIds(subjects, choice.selectedSubjects),
          })),
        ),
      ),
    forbidden: 'stay',
  });

  chooseBatch(selectedBatch: BatchRecord): void {
    this.selection.set({ selectedBatch, selectedSubjects: [] });
  }
}
