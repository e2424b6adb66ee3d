import { computed, inject, signal, Signal, WritableSignal } from '@angular/core';
import { map } from 'rxjs';
import { load, Loaded } from '../core/loading/load';
import { assertSuccessFlag, entriesIn } from '../core/http/reply';
import { Id } from '../core/models/model';
import { Batch } from '../core/school/batch';
import { BatchProvider } from '../core/school/batch.provider';
import { Texts } from '../core/texts/texts.service';
import { AdminReportsProvider } from './admin-reports.provider';

/** The groups of students are classes. The groups of employees are departments. */
export type People = 'students' | 'employees';

export interface Group {
  id: Id;
  name: string;
}

/** The state that the attendance card passes to its report. */
export interface AbsenteeReportState {
  /** YYYY-MM-DD. */
  date?: string;
  /** Undefined for all groups. */
  group?: Group;
}

/** The parameter for the figures of one group. */
export const groupQuery = (people: People, group?: Group) => ({
  [people === 'students' ? 'batch_id' : 'department_id']: group?.id,
});

/** The id of the option for all groups. It is never sent. */
const ALL = 0;

/** The list of groups, and the choice from it. */
export class GroupChoice {
  private readonly batches = inject(BatchProvider);
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly texts = inject(Texts);
  readonly chosen: WritableSignal<Group | undefined>;
  readonly list: Loaded<Group[]>;
  /** The first option is for all groups. Until the list is loaded, the chosen group is the only other one. */
  readonly options: Signal<Group[]>;
  readonly id = computed(() => this.chosen()?.id ?? ALL);

  /** `all` returns the text key of the option for all groups. */
  constructor(people: () => People, all: () => string, chosen?: Group) {
    this.chosen = signal(chosen);
    this.list = load({
      params: people,
      stream: (people) =>
        people === 'students'
          ? this.batches.loadAllBatches().pipe(
              map(assertSuccessFlag),
              map(({ batches }) =>
                (batches ?? [])
                  .map((batch) => new Batch(batch))
                  .map(({ id, fullName }) => ({ id, name: fullName })),
              ),
            )
          : this.adminReports.departments().pipe(
              map(assertSuccessFlag),
              map(({ data }) => data ?? []),
            ),
      forbidden: 'stay',
    });
    this.options = computed(() => [
      { id: ALL, name: this.texts.get(all()) },
      ...(this.list.value() ?? entriesIn([this.chosen()])),
    ]);
  }

  choose(id: Id = ALL): void {
    this.chosen.set(id === ALL ? undefined : this.options().find((group) => group.id === id));
  }
}
