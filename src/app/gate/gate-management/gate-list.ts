import { computed, inject, signal } from '@angular/core';
import { map, tap } from 'rxjs';
import { assertData, isSet } from '../../core/http/reply';
import { isLastPage, PagedList } from '../../core/lists/paged-list';
import { GATE_KINDS, GateKind, GateRecord } from '../gate';
import { GateManagementService, GateQuery } from '../gate-management.service';

/** The list for one kind of record, with its filter by days and the rights of the user. */
export class GateList {
  private readonly service = inject(GateManagementService);

  /** The first and the last day, for example "2026-12-01/2026-12-21". Empty for all days. */
  readonly days = signal('');
  /** Undefined while the first request is in flight. */
  readonly actions = signal<string[] | undefined>(undefined);
  readonly showsReports = signal(false);
  readonly isReadable = computed(() => this.may('index'));

  readonly records: PagedList<GateRecord>;

  constructor(readonly kind: GateKind) {
    const { listMethod, listName } = GATE_KINDS[kind];
    this.records = new PagedList(
      (page) =>
        this.service[listMethod](this.queryFor(page)).pipe(
          map(assertData(listName)),
          tap({
            next: ({ privileges }) => {
              this.actions.update((previous) =>
                privileges ? (privileges.actions ?? []) : (previous ?? []),
              );
              if (isSet(privileges?.show_reports)) this.showsReports.set(true);
            },
            // Keeps the tab, so that the user can retry.
            error: () => this.actions.update((previous) => previous ?? ['index']),
          }),
          map(({ [listName]: records, pagination }) => ({
            rows: (records ?? []).map((record) => new GateRecord(record)),
            isLast: isLastPage(page, pagination?.total_page),
          })),
        ),
      // No toast: it could be about a hidden tab, or look as if the last action of the user had failed.
      { toast: null },
    );
  }

  may(action: string): boolean {
    return !!this.actions()?.includes(action);
  }

  showDays(days: string): void {
    this.days.set(days);
    this.records.restart();
  }

  private queryFor(page: number): GateQuery {
    if (!this.days()) return { page };
    const [start_date, end_date] = this.days().split('/');
    return { start_date, end_date, page };
  }
}
