import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { checkmarkCircleOutline, closeCircleOutline, fileTrayFullSharp } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { assertSuccess } from '../../core/http/reply';
import { PagedList } from '../../core/lists/paged-list';
import { ListEnd } from '../../core/loading/list-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { PageTab, PageTabs } from '../../core/ui/page-tabs';
import { SessionGuard } from '../../core/user/session-guard';
import { EmployeeLeave, keyOf } from '../leave';
import { LeaveApplicant } from '../leave-applicant';
import { LeaveDates } from '../leave-dates';
import { LeavesReply, LeaveService } from '../leave.service';

type Tab = 'pending' | 'past';

/** The applications that the user must decide on, and the past ones. */
@Component({
  selector: 'page-leave-requests',
  imports: [
    IonBadge,
    IonButton,
    IonContent,
    IonIcon,
    IonToolbar,
    LeaveApplicant,
    LeaveDates,
    ListEnd,
    PageHeader,
    PageTabs,
    RenewalFailed,
    TranslatorPipe,
  ],
  templateUrl: './leave-requests.page.html',
  styleUrl: './leave-requests.page.css',
})
export class LeaveRequestsPage {
  private readonly service = inject(LeaveService);
  private readonly navigation = inject(NavController);
  private readonly session = inject(SessionGuard);
  private readonly content = viewChild.required(IonContent);

  readonly icons = { checkmarkCircleOutline, closeCircleOutline, fileTrayFullSharp };
  readonly tabs: PageTab<Tab>[] = [
    { tab: 'pending', name: 'leave_requests.pending' },
    { tab: 'past', name: 'leave_requests.past_applications' },
  ];
  readonly type = signal<Tab>('pending');

  private readonly employeeId = this.session.open()?.userId;
  private readonly lists = {
    pending: listOfLeaves((page) =>
      this.service.loadPendingLeaveApplication(this.employeeId!, page),
    ),
    past: listOfLeaves((page) => this.service.loadPastLeaveApplication(this.employeeId!, page)),
  };
  readonly shown = computed(() => this.lists[this.type()]);
  readonly emptyMessage = computed(() =>
    this.type() === 'pending' && this.lists.past.rows().length
      ? 'leave_requests.no_leave_requests'
      : 'leave_requests.no_requests',
  );
  readonly keyOf = keyOf;

  constructor() {
    inject(TopicBus)
      .on<EmployeeLeave>('leave:decided')
      .pipe(takeUntilDestroyed())
      .subscribe((leave) => {
        this.lists.pending.remove(leave);
        this.lists.past.replace(leave);
      });
    this.load();
    onReentry(() => this.load());
  }

  /** Loads both lists, because a decision moves an application from one to the other. */
  private load(): void {
    if (!this.employeeId) return;
    void this.lists.pending.refreshAll({ afterSending: true });
    void this.lists.past.refreshAll({ afterSending: true });
  }

  viewDetails(leave: EmployeeLeave): void {
    void this.navigation.navigateForward('/leave-requests-details', {
      state: { leave: { ...leave } },
    });
  }
}

function listOfLeaves(load: (page: number) => Observable<LeavesReply>): PagedList<EmployeeLeave> {
  return new PagedList(
    (page) =>
      load(page).pipe(
        map(assertSuccess),
        map(({ employee_leaves, pagination }) => ({
          rows: (employee_leaves ?? []).map((record) => new EmployeeLeave(record)),
          isLast: pagination?.last_page ? page >= pagination.last_page : undefined,
        })),
      ),
    { idOf: keyOf },
  );
}

const LeaveRequestsPageModule: Routes = [{ path: '', component: LeaveRequestsPage }];

export default LeaveRequestsPageModule;
