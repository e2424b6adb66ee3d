/*
 * Restores the choices of the configured sections from the store, lets the user edit them, and
 * derives the filters from them. `stored` is the restored state and `choices` the editable copy;
 * the visible sections, the subject ids, `canApply` and `result` are all computed from `choices`.
 * Edits replace the object in `choices`, and only `saveSelection` writes them to the store.
 * Clearing resets the choices, saves them and closes the dialog.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { dayText } from '../../core/dates/dates';
import { today } from '../../core/dates/today';
import { Dialog } from '../../core/feedback/modals';
import { Id } from '../../core/models/model';
import { SyncStore } from '../../core/store/sync-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { FilterFrame } from '../../core/ui/filter-frame';
import { AssignmentFilters } from '../records';
import { AssignmentSelectComponent } from './assignment-select';
import { BatchSubjectSelectComponent } from './batch-subject-select';
import {
  canApply,
  checkedIn,
  Choices,
  CUSTOM_DATE,
  filtersOf,
  isVisible,
  restoredChoice,
  NOTHING_CHOSEN,
  Section,
  SECTION_NAMES,
  subjectsIn,
  withChecked,
} from './choices';
import { EmployeeSelectComponent } from './employee-select';
import { StartEndDateSelectComponent } from './start-end-date-select';
import { SubjectSelectComponent } from './subject-select';

/** The filter of the assignments, their log or their reports, with a menu of its sections. */
@Component({
  selector: 'page-filter',
  imports: [
    AssignmentSelectComponent,
    BatchSubjectSelectComponent,
    EmployeeSelectComponent,
    FilterFrame,
    IonItem,
    IonRadio,
    IonRadioGroup,
    StartEndDateSelectComponent,
    SubjectSelectComponent,
    TranslatorPipe,
  ],
  templateUrl: './filter.page.html',
  styleUrl: './filter.page.css',
})
export class FilterPage {
  readonly dialog = new Dialog<{ filters?: AssignmentFilters } | 'clear'>();
  private readonly store = inject(SyncStore);

  readonly key = input.required<string>();
  readonly sections = input.required<Section[]>();
  readonly isMultiSelect = input(false);

  /**
   * Computed rather than read at once, because required inputs such as `key` and `sections` have
   * no value yet while the fields are initialized. It also stays available as the state to return
   * to in `onSubjectSelect`.
   */
  private readonly stored = computed(() => this.restoreSelection());
  /**
   * A writable copy: edits leave `stored` as it is, but a new value of `stored` replaces them.
   */
  readonly choices = linkedSignal(() => this.stored());
  /**
   * Compared by content, so a new array with the same ids does not notify the readers of this
   * signal.
   */
  readonly subjectIds = computed(() => subjectsIn(this.choices()), { equal: areSame });
  readonly filterSections = computed(() =>
    this.sections().filter((section) => isVisible(section, this.choices())),
  );
  /**
   * Starts at the first section, and returns to it if the `sections` input changes.
   */
  readonly selectedSection = linkedSignal(() => this.sections()[0]);
  readonly canApply = computed(() => canApply(this.choices()));
  readonly result = computed(() => ({ filters: filtersOf(this.choices()) }));

  readonly checkedIn = checkedIn;
  readonly SECTION_NAMES = SECTION_NAMES;
  readonly CUSTOM_DATE = CUSTOM_DATE;
  readonly dateRanges = [
    { value: 7, text: 'date_range_select.7_days' },
    { value: 30, text: 'date_range_select.30_days' },
    { value: CUSTOM_DATE, text: 'date_range_select.custom' },
  ];
  readonly today = computed(() => dayText(today()));

  /**
   * Merges into a new object. The sections that are missing in `choice` keep their values.
   */
  change(choice: Partial<Choices>): void {
    this.choices.update((choices) => ({ ...choices, ...choice }));
  }

  /**
   * The section must be among the configured ones: `choices` has entries only for these, and the
   * `!` does not check it.
   */
  choose(section: 'submission_type' | 'status', value: string): void {
    this.change({ [section]: withChecked(this.choices()[section]!, value) });
  }

  /** An assignment belongs to a subject. So a change of the subjects also removes the chosen assignment. */
  onSubjectSelect(choice: Partial<Choices>): void {
    const ids = subjectsIn(choice);
    // Without an assignment section there is nothing to reset. With unchanged ids the assignment
    // must stay, for example when a subject list only writes its selection back after loading.
    if (!('assignment' in this.choices()) || areSame(ids, this.subjectIds()))
      return this.change(choice);
    // Going back to the stored subjects brings back the stored assignment. If subject 4 was
    // stored, choosing 5 sets the assignment to null, and choosing 4 again restores it.
    const stored = this.stored();
    this.change({
      ...choice,
      assignment: areSame(ids, subjectsIn(stored)) ? stored.assignment : null,
    });
  }

  saveSelection(): void {
    for (const [section, choice] of Object.entries(this.choices()))
      this.store.setItem(this.filterSectionKey(section as Section), JSON.stringify(choice));
  }

  clearFilters(): void {
    this.choices.update(({ department_employee: employee }) =>
      this.choicesForSections((section) =>
        // The department stays, because the user often chooses a colleague next.
        section === 'department_employee'
          ? { ...employee, selectedEmployees: [] }
          : NOTHING_CHOSEN[section],
      ),
    );
    // Must follow the update, since it writes the current `choices`. Otherwise the old choices
    // would be restored the next time.
    this.saveSelection();
    this.dialog.close('clear');
  }

  private restoreSelection(): Partial<Choices> {
    return this.choicesForSections((section) =>
      restoredChoice(section, this.store.getItem(this.filterSectionKey(section))),
    );
  }

  /**
   * Makes one entry for each configured section and no others. The check for 'assignment' in
   * `onSubjectSelect` depends on this.
   */
  private choicesForSections(choiceFor: (section: Section) => unknown): Partial<Choices> {
    return Object.fromEntries(this.sections().map((section) => [section, choiceFor(section)]));
  }

  /**
   * Used for both reading and writing, so the two must keep the same format. The key "log" and the
   * section "status" give "assignments_log_status_filter_data".
   */
  private filterSectionKey(section: Section) {
    return `assignments_${this.key()}_${section}_filter_data` as const;
  }
}

/**
 * Compares the ids as joined text, so the order counts but the type does not: [1, 2] equals ['1',
 * '2'], but not [2, 1].
 */
const areSame = (ids: Id[], otherIds: Id[]) => String(ids) === String(otherIds);
