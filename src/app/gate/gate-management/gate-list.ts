import { computed, inject, signal } from '@angular/core';
import { map, tap } from 'rxjs';
import { assertData, isSet } from '../../core/http/reply';
import { isLastPage, PagedList } from '../../core/lists/paged-list';
import { GATE_KINDS, GateKind, GateRecord } from '../gate';
import { GateManagementService, GateQuery } from '../gate-management.service';

/** The records of one kind, of all days or some, and what the user may do with them. */
export class GateList {
  private readonly service = inject(GateManagementService);

  /** The first and the last day, with "/" between; empty for all days. */
  readonly days = signal('');
  /** Nothing until the server has answered. */
  readonly actions = signal<string[] | undefined>(undefined);
  readonly showsReports = signal(false);
  readonly isOffered = computed(() => this.may('index'));

  readonly records: PagedList<GateRecord>;

  constructor(readonly kind: GateKind) {
    const { load, list } = GATE_KINDS[kind];
    this.records = new PagedList(
      (page) =>
        this.service[load](this.queryFor(page)).pipe(
          map(assertData(list)),
          tap({
            next: ({ privileges }) => {
              this.actions.update((known) =>
                privileges ? (privileges.actions ?? []) : (known ?? []),
              );
              if (isSet(privileges?.show_reports)) this.showsReports.set(true);
            },
            // Its tab stays, or nobody could try again.
            error: () => this.actions.update((known) => known ?? ['index']),
          }),
          map(({ [list]: records, pagination }) => ({
            rows: (records ?? []).map((record) => new GateRecord(record)),
            isLast: isLastPage(page, pagination?.total_page),
          })),
        ),
      // A toast would look like the failure of what the user has just done elsewhere, or be about a tab unseen.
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
