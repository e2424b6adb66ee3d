import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { map } from 'rxjs';
import { dayjs, dayText } from '../../core/dates/dates';
import { today } from '../../core/dates/today';
import { CommonService } from '../../core/feedback/common.service';
import { allUploaded, AttachmentField } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { assertSuccess } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { SendButton } from '../../core/loading/send-button';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { DateField } from '../../core/ui/date-field';
import { PageHeader } from '../../core/ui/page-header';
import { looksSame } from '../../core/ui/plain-form';
import { SessionGuard } from '../../core/user/session-guard';
import { DecisionReplies } from '../decision-replies';
import { countDays, LeaveOverview } from '../leave';
import { LeaveService } from '../leave.service';

type Application = Record<'startDate' | 'endDate' | 'leaveType' | 'reason' | 'halfDayType', string>;

/** The id of casual leave. Some schools don't have this type. */
const DEFAULT_TYPE = '64';

/** An employee applies for half a day, one day or several days of leave. */
@Component({
  selector: 'page-apply-leave',
  imports: [
    AttachmentField,
    ChoiceField,
    DateField,
    FormField,
    IonButton,
    IonContent,
    IonRadio,
    IonRadioGroup,
    IonTextarea,
    PageHeader,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './apply-leave.page.html',
  styleUrl: './apply-leave.page.css',
})
export class ApplyLeavePage {
  private readonly service = inject(LeaveService);
  private readonly common = inject(CommonService);
  private readonly replies = inject(DecisionReplies);
  private readonly header = viewChild.required(PageHeader);
  private readonly employeeId = inject(SessionGuard).open()?.userId;

  /** From the address: "half", "full" or "multiple". */
  readonly type = input('full');
  readonly latest = `${dayjs().year() + 1}-12-31`;
  readonly halves = ['forenoon', 'afternoon'];

  readonly leaveTypes = load({
    params: () => this.employeeId,
    stream: (id) =>
      this.service.loadLeaveOverview(id).pipe(
        map(assertSuccess),
        map((reply) =>
          (new LeaveOverview(reply.employee_leave).leaveTypes ?? []).map(({ id, name }) => ({
            id: String(id),
            name,
          })),
        ),
      ),
  });

  private readonly start = computed(() => ({
    startDate: dayText(today()),
    // The server expects an end date for a single day, too.
    endDate: dayText(dayjs(today()).add(1, 'day')),
    leaveType: this.leaveTypes.value()?.some(({ id }) => id === DEFAULT_TYPE) ? DEFAULT_TYPE : '',
    reason: '',
    halfDayType: '',
  }));
  /** After midnight, an unchanged form is about the new day. */
  private readonly values = linkedSignal<Application, Application>({
    source: this.start,
    computation: (start, previous) =>
      !previous || looksSame(previous.value, previous.source)
        ? start
        : { ...previous.value, leaveType: previous.value.leaveType || start.leaveType },
  });
  readonly fields = form(this.values, (values) => {
    required(values.startDate);
    required(values.endDate);
  });
  readonly attachments = signal<readonly AttachmentFile[]>([]);
  readonly days = computed(() => countDays(this.values().startDate, this.values().endDate));

  readonly submission = new Submission();
  readonly changed = computed(
    () => !looksSame(this.values(), this.start()) || !!this.attachments().length,
  );
  readonly maySend = computed(() => !!this.leaveTypes.value() && allUploaded(this.attachments()));

  applyLeave(): void {
    if (!this.values().leaveType)
      return void this.common.presentToast('apply_leave.placeholder_type', 2000);
    const application = {
      ...this.values(),
      isMultiple: this.type() === 'multiple',
      isHalfDay: this.type() === 'half',
      attachments: this.attachments(),
    };
    this.submission
      .send(this.service.applyLeave(this.employeeId!, application).pipe(this.replies.onSuccess()), {
        loader: 'Please wait',
      })
      .subscribe(() => {
        void this.common.presentToast('toast.applied_successfully', 4000);
        void this.header().close();
      });
  }
}

const ApplyLeavePageModule: Routes = [{ path: '', component: ApplyLeavePage }];

export default ApplyLeavePageModule;
