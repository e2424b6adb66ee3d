import { Component, computed, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CommonService } from '../../core/feedback/common.service';
import { load } from '../../core/loading/load';
import { afterLostReply, assertSuccess } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { looksSame } from '../../core/ui/plain-form';
import { ValueRow, ValueRows } from '../../core/ui/value-rows';
import { SessionGuard } from '../../core/user/session-guard';
import { DecisionReplies } from '../decision-replies';
import { EmployeeLeave } from '../leave';
import { LeaveApplicant } from '../leave-applicant';
import { LeaveDates } from '../leave-dates';
import { LeaveFacts } from '../leave-facts';
import { LeaveService } from '../leave.service';

/** The user approves or denies another employee's application. */
@Component({
  selector: 'page-leave-requests-details',
  imports: [
    IonBadge,
    IonButton,
    IonContent,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    IonToggle,
    LeaveApplicant,
    LeaveDates,
    LeaveFacts,
    LoadEnd,
    PageHeader,
    RenewalFailed,
    TranslatorPipe,
    ValueRows,
  ],
  templateUrl: './leave-requests-details.page.html',
  styleUrl: '../leave-details.css',
})
export class LeaveRequestsDetailsPage {
  private readonly service = inject(LeaveService);
  private readonly bus = inject(TopicBus);
  private readonly common = inject(CommonService);
  private readonly replies = inject(DecisionReplies);
  private readonly header = viewChild.required(PageHeader);
  private readonly session = inject(SessionGuard).open();

  /** The record from the list, because the details may lack the applicant's name. */
  readonly leave = pageState<{ leave: EmployeeLeave }>('leave').leave;
  readonly details = load({
    params: () => this.session && this.leave,
    stream: ({ employeeId, id, markedAsAbsent }) =>
      this.service.leaveStatus(employeeId, id, markedAsAbsent).pipe(
        map(assertSuccess),
        map((reply) => new EmployeeLeave(reply.employee_leave)),
      ),
  });
  /** Another approver may have decided since the list was loaded. */
  readonly isPending = computed(() => {
    const { isApproved, isRejected } = this.details.value() ?? {};
    return !!this.leave.isPending && !isApproved && !isRejected;
  });
  readonly decision = computed((): ValueRow[] => [
    ['leave_requests_details.approver', this.details.value()?.approvingManagerRecordFullName],
    ['leave_requests_details.approver_remark', this.details.value()?.managerRemark],
  ]);

  /** After a reload with the same days, this keeps its value, so that the user's choice stays. */
  readonly additionalLeaves = computed(() => this.details.value()?.additionalLeaves ?? [], {
    equal: looksSame,
  });
  private readonly isLopByDefault = computed(() => !!this.details.value()?.isLop);
  readonly mayChooseLop = computed(() => {
    const { canMarkLop, isApproved } = this.details.value() ?? {};
    return this.isLopByDefault() && !!canMarkLop && !isApproved && !this.leave.isApproved;
  });
  readonly isLop = linkedSignal(this.isLopByDefault);
  /** The unpaid days. By default, all additional ones. */
  readonly dates = linkedSignal(() => this.additionalLeaves().map(({ date }) => date));
  readonly remark = signal('');
  /** After a lost reply, the server may already have the remark. */
  private readonly isRemarkSaved = computed(
    () => !this.remark() || this.remark() === this.details.value()?.managerRemark,
  );
  readonly changed = computed(
    () =>
      !this.isRemarkSaved() ||
      (this.mayChooseLop() &&
        (!this.isLop() || this.dates().length < this.additionalLeaves().length)),
  );

  readonly submission = new Submission();

  constructor() {
    onReentry(() => this.details.reload());
  }

  async decide(action: 'approve' | 'deny'): Promise<void> {
    const isSure = await this.common.confirm({
      header: action === 'approve' ? 'alert.title_approve_leave' : 'alert.title_deny_leave',
      message: 'alert.msg_are_you_sure',
      confirm: 'alert.btn_yes',
      cancel: 'alert.btn_no',
    });
    if (!isSure || !this.session) return;
    const { employeeId, id } = this.leave;
    const sendsDates = !!this.details.value()?.canMarkLop && this.isLop();
    const request =
      action === 'approve'
        ? this.service.approveLeaveApplication(
            employeeId,
            id,
            this.remark(),
            sendsDates ? this.dates() : undefined,
          )
        : this.service.denyLeaveApplication(employeeId, id, this.remark());
    const reload = () => this.details.reload({ afterSending: true });
    this.submission
      .send(request.pipe(this.replies.onSuccess(), afterLostReply(reload)), {
        loader: action === 'approve' ? 'Approving leave' : 'Denying leave',
      })
      .subscribe(() => {
        const [isApproved, isRejected] = [action === 'approve', action === 'deny'];
        const decided = { ...this.leave, isPending: false, isApproved, isRejected };
        this.bus.publish('leave:decided', decided);
        void this.header().close();
      });
  }
}

const LeaveRequestsDetailsPageModule: Routes = [{ path: '', component: LeaveRequestsDetailsPage }];

export default LeaveRequestsDetailsPageModule;
