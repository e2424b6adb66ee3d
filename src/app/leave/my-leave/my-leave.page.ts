import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import type { ChartConfiguration } from 'chart.js';
import { alertCircleOutline, peopleOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { assertSuccess } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartView } from '../../core/ui/chart';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { SessionGuard } from '../../core/user/session-guard';
import { EmployeeLeave, keyOf, LeaveOverview, statusesOf } from '../leave';
import { LeaveDates } from '../leave-dates';
import { LeaveKinds } from '../leave-kinds';
import { LeaveStatuses } from '../leave-statuses';
import { LeaveService } from '../leave.service';

type Tab = 'overviews' | 'leaves';

/** An employee's leave balance and applications. */
@Component({
  selector: 'page-my-leave',
  imports: [
    ChartView,
    EmptyState,
    IonButton,
    IonCard,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonToolbar,
    JoinedPipe,
    LeaveDates,
    LeaveStatuses,
    LoadEnd,
    MoreRows,
    PageHeader,
    PageTabs,
    RenewalFailed,
    TranslatorPipe,
  ],
  templateUrl: './my-leave.page.html',
  styleUrls: ['../../core/ui/figures.css', './my-leave.page.css'],
})
export class MyLeavePage {
  private readonly service = inject(LeaveService);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  private readonly employeeId = inject(SessionGuard).open()?.userId;

  readonly icons = { alertCircleOutline, peopleOutline };
  readonly statusesOf = statusesOf;
  readonly tabs = tabsOf('my_leave', 'overviews', 'leaves');
  readonly type = signal<Tab>('overviews');
  readonly leaveKinds = inject(LeaveKinds);

  readonly overview = load({
    params: () => this.employeeId,
    stream: (id) =>
      this.service.loadLeaveOverview(id).pipe(
        map(assertSuccess),
        map((reply) => new LeaveOverview(reply.employee_leave)),
      ),
  });
  readonly leaves = load({
    params: () => this.employeeId,
    stream: (id) =>
      this.service.loadEmployeeLeaveList(id).pipe(
        map(assertSuccess),
        map((reply) => (reply.employee_leaves ?? []).map((leave) => new EmployeeLeave(leave))),
      ),
  });
  /** Without the applications that the employee has withdrawn since the list was loaded. */
  readonly remainingLeaves = linkedSignal(() => this.leaves.value());
  readonly shown = computed(() => (this.type() === 'overviews' ? this.overview : this.leaves));

  /** The employee has no credit, no additional leave and no applications. */
  readonly hasNothing = computed(() => {
    const overview = this.overview.value();
    const total = Number(overview?.totalLeaves ?? 0) + Number(overview?.totalAdditionalLeaves ?? 0);
    return !!overview && !total && !this.remainingLeaves()?.length;
  });

  readonly totals = computed(() => {
    const overview = this.overview.value();
    const credit = overview?.totalLeaves ?? 0;
    return [
      {
        label: 'my_leave.available_leave_credits',
        days: `${overview?.totalAvailableLeaves ?? 0}/${credit}`,
      },
      {
        label: 'my_leave.total_leave_taken',
        days: `${overview?.totalLeavesTaken ?? 0}/${credit}`,
      },
      { label: 'my_leave.additional_leave', days: overview?.totalAdditionalLeaves ?? 0 },
      { label: 'my_leave.loss_of_pay', days: overview?.totalLossOfPay ?? 0 },
    ];
  });

  /** Undefined if the chart would be empty. */
  readonly chart = computed((): ChartConfiguration | undefined => {
    const { totalAvailableLeaves, totalLeavesTaken } = this.overview.value() ?? {};
    const data = [Number(totalAvailableLeaves ?? 0), Number(totalLeavesTaken ?? 0)];
    if (!data.some((days) => days > 0)) return undefined;
    return {
      type: 'doughnut',
      data: {
        labels: [
          this.texts.get('my_leave.available_leaves'),
          this.texts.get('my_leave.leaves_taken'),
        ],
        datasets: [{ data, backgroundColor: ['#2E4C6F', '#C24587'] }],
      },
      options: { plugins: { legend: { display: true, position: 'bottom' } } },
    };
  });

  constructor() {
    inject(TopicBus)
      .on<EmployeeLeave>('leave:withdrawn')
      .pipe(takeUntilDestroyed())
      .subscribe((withdrawn) =>
        this.remainingLeaves.update((leaves) =>
          leaves?.filter((leave) => keyOf(leave) !== keyOf(withdrawn)),
        ),
      );
    // The employee may have applied for leave or withdrawn an application, which changes both.
    onReentry(() => {
      this.overview.reload({ afterSending: true });
      this.leaves.reload({ afterSending: true });
    });
  }

  open(leave: EmployeeLeave): void {
    void this.navigation.navigateForward('/leave-details', {
      state: { leave: { ...leave }, leaveId: leave.id },
    });
  }
}

const MyLeavePageModule: Routes = [{ path: '', component: MyLeavePage }];

export default MyLeavePageModule;
