import { Location } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { NavController } from '@ionic/angular/nav-controller';
import { pencil } from 'ionicons/icons';
import { map } from 'rxjs';
import { CommentsSectionComponent } from '../../comments/comments-section';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { CommonService } from '../../core/feedback/common.service';
import { Modals } from '../../core/feedback/modals';
import { FileLink } from '../../core/files/file-link';
import { formatFileSize } from '../../core/files/file-size';
import { afterLostReply, assertSuccess } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { HideIfLumoraEnabled } from '../../core/partner/lumora-visibility';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { PageHeader } from '../../core/ui/page-header';
import { ServerMarkup } from '../../core/ui/server-markup';
import { UserService } from '../../core/user/user.service';
import { AssignmentOverviewComponent } from '../assignment-details/assignment-overview';
import { AssignmentProvider } from '../assignment.provider';
import { overdue } from '../overdue';
import { AssignmentAnswer } from '../records';
import { evaluationToSend, markFault, resultOf, scaleOf } from './evaluation';
import { RemarksPopoverPage } from './remarks-popover.page';

/** An answer to an assignment. Teachers evaluate it, students and guardians see the result. */
@Component({
  selector: 'page-assignment-response-details',
  imports: [
    Faulty,
    AssignmentOverviewComponent,
    CommentsSectionComponent,
    CustomDateFormatPipe,
    FileLink,
    HideIfLumoraEnabled,
    IonButton,
    IonContent,
    IonIcon,
    IonInput,
    IonSelect,
    IonSelectOption,
    LoadEnd,
    PageHeader,
    RenewalFailed,
    ServerMarkup,
    TranslatorPipe,
  ],
  templateUrl: './assignment-response-details.page.html',
  styleUrls: [
    '../assignment-details/assignment-overview.css',
    './assignment-response-details.page.css',
  ],
})
export class AssignmentResponseDetailsPage {
  private readonly service = inject(AssignmentProvider);
  private readonly navigation = inject(NavController);
  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);
  private readonly role = inject(UserService).getRole();
  readonly isEmployee = this.role === 'employee';
  readonly pencil = pencil;
  private readonly texts = inject(Texts);
  readonly formatFileSize = (size: unknown) => formatFileSize(Number(size), this.texts);

  /** From the address of the page. */
  readonly id = input<Id>();
  /** The number of edits. A change drops the old answer, so that the page doesn't show it after an edit. */
  private readonly edits = signal(0);
  private isEditing = false;

  readonly reply = load({
    params: () => (this.id() ? { id: this.id()!, edit: this.edits() } : undefined),
    stream: ({ id }) => this.service.getAssignmentResponse(id),
    forbidden: 'stay',
    // After sending, the page itself says that the answer was submitted, so it needs no toast.
    toast: () =>
      this.isSent() ? null : 'assignment_response_details.could_not_load_assignment_response',
  });
  readonly answer = computed(() => this.reply.value()?.assignment_answer);
  private readonly assignmentId = linkedSignal<Id | undefined, Id | undefined>({
    source: () => this.answer()?.assignment_id,
    computation: (id, previous) => id ?? previous?.value,
  });
  readonly record = load({
    params: this.assignmentId,
    stream: (id) => this.service.getAssignmentWithCommentDetails(id),
    forbidden: 'stay',
    toast: () => (this.isSent() ? null : 'assignment_overview.could_not_load_assignment_details'),
  });
  readonly assignment = computed(() => this.record.value()?.assignment);

  private readonly isOverdue = overdue(this.assignment);
  readonly mayEdit = computed(() => {
    const assignment = this.assignment();
    return (
      this.role === 'student' &&
      this.answer()?.status === 'REJECTED' &&
      !!assignment &&
      assignment.is_online !== false &&
      !assignment.is_completed &&
      !this.isOverdue()
    );
  });
  readonly canBeEvaluated = computed(
    () => this.assignment()?.enable_submission !== false && !this.assignment()?.is_completed,
  );
  readonly result = computed(() => resultOf(this.answer()!, this.assignment()!));

  readonly scale = computed(() => scaleOf(this.assignment()!));
  /** The teacher has changed the evaluation or tried to send it. From then on, the page shows its errors. */
  readonly touched = signal(false);
  readonly marks = this.editable(marksOf);
  readonly grade = this.editable(gradeOf);
  readonly markFault = computed(() => markFault(this.marks(), this.assignment()!));
  readonly evaluation = computed(() =>
    evaluationToSend(this.assignment()!, this.marks(), this.grade()),
  );
  readonly remarks = { accept: signal(''), reject: signal('') };
  readonly submission = new Submission();
  /** The reply to the last evaluation got lost. When the answer loads again, it shows what is stored. */
  private readonly isUnconfirmed = linkedSignal({ source: this.answer, computation: () => false });
  readonly changed = computed(() => {
    const isEvaluationChanged =
      this.marks() !== marksOf(this.answer()) || this.grade() !== gradeOf(this.answer());
    const isUnsaved = (remarks: string) => !!remarks && remarks !== this.answer()?.remarks;
    return (
      this.isUnconfirmed() ||
      (this.touched() && isEvaluationChanged) ||
      isUnsaved(this.remarks.accept()) ||
      isUnsaved(this.remarks.reject())
    );
  });

  private readonly location = inject(Location);
  /** The student has just sent this answer. */
  readonly isSent = signal(this.wasJustSent());

  /** An input that starts with the stored value. After a change by the teacher, a reload keeps the input. */
  private editable<Value>(valueOf: (answer?: AssignmentAnswer) => Value) {
    return linkedSignal<AssignmentAnswer | undefined, Value>({
      source: this.answer,
      computation: (answer, previous) =>
        previous && untracked(this.touched) ? previous.value : valueOf(answer),
    });
  }

  private wasJustSent(): boolean {
    return !!(this.location.getState() as { isSent?: boolean } | null)?.isSent;
  }

  constructor() {
    onReentry(() => this.reload());
  }

  private reload(): void {
    // After an edit, the app returns to this page with a new state.
    this.isSent.set(this.wasJustSent());
    if (this.isEditing) {
      this.isEditing = false;
      this.edits.update((count) => count + 1);
    } else this.reply.reload();
    this.record.reload({ afterSending: this.isSent() });
  }

  /**
   * Opens the list of assignments. The phone's own back button opens the previous page, so that a teacher
   * can evaluate the next answer. The arrow does the same if the assignment below has unsaved input, which
   * would get lost.
   */
  readonly goBack = async (byPhone: boolean): Promise<void> => {
    const isUnsavedBelow = !!document.querySelector('page-assignment-details .unsaved');
    const opensPrevious = (byPhone && this.isEmployee) || isUnsavedBelow;
    if (opensPrevious && (await this.navigation.pop())) return;
    void this.navigation.navigateBack('/assignments', { replaceUrl: true });
  };

  editAssignmentResponse(): void {
    this.isEditing = true;
    void this.navigation.navigateForward('/assignment-response-create', {
      state: {
        responseId: this.answer()!.id,
        enableEditMode: true,
        assignmentId: this.assignmentId(),
      },
    });
  }

  may(action: 'accept' | 'reject'): boolean {
    const { privileges, status } = this.answer()!;
    return (
      !!privileges?.includes(action) && status !== (action === 'accept' ? 'ACCEPTED' : 'REJECTED')
    );
  }

  async evaluate(action: 'accept' | 'reject'): Promise<void> {
    const evaluation = this.evaluation();
    if (!evaluation) return this.touched.set(true);
    const isRejected = action === 'reject';
    const remarks = await this.modals.ask(
      RemarksPopoverPage,
      {
        title: `assignment_response_details.${isRejected ? 'reason' : 'your_remarks'}`,
        inputRequired: isRejected,
        text: this.remarks[action],
      },
      { backdropDismiss: false },
    );
    if (remarks === undefined) return;

    // If a reply got lost, the server may have remarks that the teacher has deleted since.
    const sendsRemarks = remarks || this.submission.unconfirmed();
    const body = { ...evaluation, ...(sendsRemarks && { remarks }) };
    const { id, assignment_id: assignmentId } = this.answer()!;
    const request = isRejected
      ? this.service.rejectAssignmentResponse(id, body)
      : this.service.acceptAssignmentResponse(id, body);
    const evaluated = request.pipe(
      map(assertSuccess),
      afterLostReply(() => this.isUnconfirmed.set(true)),
    );
    this.submission
      .send(evaluated, {
        loader: 'Loading',
        toast: isRejected
          ? 'assignment_response_details.failed_to_reject_the_assignment_response'
          : 'assignment_response_details.failed_to_accept_the_assignment_response',
      })
      .subscribe(() => {
        this.touched.set(false);
        this.isUnconfirmed.set(false);
        this.remarks.accept.set('');
        this.remarks.reject.set('');
        void this.common.presentToast(
          isRejected ? 'assignments.rejected' : 'assignments.accepted',
          2000,
        );
        void this.navigation.navigateForward('/assignment-details', {
          replaceUrl: !isRejected,
          state: { assignmentId },
        });
      });
  }
}

const marksOf = (answer?: AssignmentAnswer) => String(answer?.total_marks ?? 0);
const gradeOf = (answer?: AssignmentAnswer) => answer?.grade_awarded || undefined;

const AssignmentResponseDetailsPageModule: Routes = [
  { path: '', component: AssignmentResponseDetailsPage },
];

export default AssignmentResponseDetailsPageModule;
