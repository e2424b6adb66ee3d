import { computed, inject, signal, Signal, WritableSignal } from '@angular/core';
import { map } from 'rxjs';
import { load, Loaded } from '../core/loading/load';
import { assertSuccessFlag } from '../core/http/reply';
import { Id } from '../core/models/model';
import { Batch } from '../core/school/batch';
import { BatchProvider } from '../core/school/batch.provider';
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

/** The groups to choose from, and the chosen one. */
export class GroupChoice {
  private readonly batches = inject(BatchProvider);
  private readonly adminReports = inject(AdminReportsProvider);
  readonly chosen: WritableSignal<Group | undefined>;
  readonly list: Loaded<Group[]>;
  /** Until the list is there, what is chosen stands in it. */
  readonly groups: Signal<Group[]>;

  constructor(people: () => People, chosen?: Group) {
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
    this.groups = computed(() => this.list.value() ?? [this.chosen()].flatMap((one) => one ?? []));
  }

  choose(id: Id): void {
    this.chosen.set(this.groups().find((group) => group.id === id));
  }
}
