import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { assertSuccessFlag } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { ChoiceField } from '../../core/ui/choice-field';
import { AdminReportsProvider } from '../admin-reports.provider';
import { serverMessages } from '../failures';
import { entriesOf, FilterList } from './admissions';

/** A field of the admissions filter. Its options come from the server. */
@Component({
  selector: 'filter-list',
  imports: [ChoiceField],
  template: `
    @if (!entries.error() && entries.value()?.length !== 0) {
      <choice-field
        interface="alert"
        noChoice="filter.select"
        [label]="list().label"
        [list]="entries"
        [value]="result()"
        (valueChange)="chosen.set($event)"
      />
    }
  `,
})
export class FilterListField {
  private readonly adminReports = inject(AdminReportsProvider);
  readonly list = input.required<FilterList>();
  /** The school year of the entries, if they depend on it. */
  readonly year = input<Id>();
  /** The applied choice, and the school year that it belongs to. */
  readonly current = input<Id>();
  readonly currentYear = input<Id>();

  /** If the user clears the year, its list stays, with the choice from it. */
  private readonly listYear = linkedSignal<Id | undefined, Id | undefined>({
    source: () => this.year(),
    computation: (year, previous) => year ?? previous?.value,
  });
  readonly entries = load({
    params: () => ({ path: this.list().path, year: this.listYear() }),
    stream: ({ path, year }) =>
      this.adminReports.filterList(path, year).pipe(map(assertSuccessFlag), map(entriesOf)),
    ...serverMessages,
  });
  readonly chosen = linkedSignal(() => this.current());
  /** Only entries of the list are valid. Without a loaded list, the applied choice is valid for its year. */
  readonly result = computed(() => {
    const entries = this.entries.value();
    const isValid = entries
      ? entries.some(({ id }) => id === this.chosen())
      : this.year() === this.currentYear();
    return isValid ? this.chosen() : undefined;
  });

  /** The list that is loading may also have the chosen entry. */
  readonly isChecking = computed(() => this.entries.isLoading() && this.chosen() !== this.result());

  clear(): void {
    this.chosen.set(undefined);
    this.listYear.set(undefined);
  }
}
