import { computed, inject, signal, Signal, WritableSignal } from '@angular/core';
import { map } from 'rxjs';
import { load, Loaded } from '../core/loading/load';
import { assertSuccessFlag, entriesIn } from '../core/http/reply';
import { Id } from '../core/models/model';
import { Batch } from '../core/school/batch';
import { BatchProvider } from '../core/school/batch.provider';
import { Texts } from '../core/texts/texts.service';
import { AdminReportsProvider } from './admin-reports.provider';

/** Students come in batches, employees in departments. */
export type People = 'students' | 'employees';

export interface Group {
  id: Id;
  name: string;
}

/** What the attendance card hands on to its report. */
export interface AttendanceReportState {
  /** YYYY-MM-DD. */
  date?: string;
  /** Without one, all. */
  group?: Group;
}

/** The query that narrows figures to a group. */
export const groupQuery = (people: People, group?: Group) => ({
  [people === 'students' ? 'batch_id' : 'department_id']: group?.id,
});

/** Stands for all groups in a list to choose from, and is never sent. */
const ALL = 0;

/** The groups to choose from, and the chosen one. */
export class GroupChoice {
  private readonly batches = inject(BatchProvider);
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly texts = inject(Texts);
  readonly chosen: WritableSignal<Group | undefined>;
  readonly list: Loaded<Group[]>;
  /** Begins with the one for all. Until the others are there, what is chosen stands in their place. */
  readonly options: Signal<Group[]>;
  readonly id = computed(() => this.chosen()?.id ?? ALL);

  /** `all` is the key of the name for all groups. */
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
