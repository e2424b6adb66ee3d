import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { assertSuccessFlag } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { ChoiceField } from '../../core/ui/choice-field';
import { AdminReportsProvider } from '../admin-reports.provider';
import { inServersWords } from '../failures';
import { entriesOf, FilterList } from './admissions';

/** One choice of the admissions filter, from a list that the server has. */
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
  /** Of the entries, where they differ by it. */
  readonly year = input<Id>();
  /** What is in force, and for which year. */
  readonly current = input<Id>();
  readonly currentYear = input<Id>();

  /** Who takes the year back keeps its list, and what he has chosen from it. */
  private readonly listYear = linkedSignal<Id | undefined, Id | undefined>({
    source: () => this.year(),
    computation: (year, former) => year ?? former?.value,
  });
  readonly entries = load({
    params: () => ({ path: this.list().path, year: this.listYear() }),
    stream: ({ path, year }) =>
      this.adminReports.filterList(path, year).pipe(map(assertSuccessFlag), map(entriesOf)),
    ...inServersWords,
  });
  readonly chosen = linkedSignal(() => this.current());
  /** Only what the list holds can be applied. While nobody knows, what is in force stays. */
  readonly result = computed(() => {
    const entries = this.entries.value();
    const isKnown = entries
      ? entries.some(({ id }) => id === this.chosen())
      : this.year() === this.currentYear();
    return isKnown ? this.chosen() : undefined;
  });

  clear(): void {
    this.chosen.set(undefined);
    this.listYear.set(undefined);
  }
}
