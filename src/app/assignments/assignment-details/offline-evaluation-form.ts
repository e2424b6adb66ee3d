import { Component, computed, inject, input, output, signal, WritableSignal } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { map, Observable, of, switchMap, tap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { load } from '../../core/loading/load';
import { assertSuccess } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { LoadFailed } from '../../core/loading/load-failed';
import { SendButton } from '../../core/loading/send-button';
import { AssignmentProvider, OfflineEvaluation } from '../assignment.provider';
import { Assignment, EVALUATION_TYPE_GRADE, EVALUATION_TYPE_MARKS } from '../records';
import { faultsOf, FormSchema, isOn, startValues, Values, valuesToSend } from '../schema-form';

/** What was entered for students and not saved yet, by their ids. */
export type Drafts = Record<Id, Values>;

const FIELDS = ['status', 'total_marks', 'grade_awarded', 'remarks'];

/** Records how a student did in an assignment that he handed in outside the app. */
@Component({
  selector: 'offline-assignment-evaluation-form',
  imports: [
    Faulty,
    IonInput,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    LoadFailed,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './offline-evaluation-form.html',
  styles: `
    :host {
      display: block;
      padding: 0 12px 12px;
    }
    .line {
      display: flex;
      flex-wrap: wrap;
      gap: 0 12px;
    }
    .line > * {
      flex: 1 1 7.5rem;
      width: auto;
      min-width: 0;
      margin-block: var(--space-s);
    }
    ion-textarea.md {
      margin-block: var(--space-s);
    }
  `,
})
export class OfflineAssignmentEvaluationFormComponent {
  private readonly service = inject(AssignmentProvider);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);

  readonly assignment = input.required<Assignment>();
  readonly studentId = input.required<Id>();
  /** They outlive the form, which goes when it is folded. */
  readonly drafts = input.required<WritableSignal<Drafts>>();
  readonly saved = output();

  protected readonly evaluation = load({
    params: this.studentId,
    stream: (studentId) => this.ask(studentId),
    forbidden: 'stay',
    toast: null,
  });
  protected readonly schema = computed(() =>
    schemaFor(this.evaluation.value()?.schema ?? {}, this.assignment().evaluation_type),
  );
  protected readonly values = computed(
    () =>
      this.drafts()()[this.studentId()] ??
      startValues(this.schema(), { ...this.evaluation.value()?.data?.assignment_answer }),
  );
  protected readonly faults = computed(() =>
    faultsOf(
      this.schema(),
      this.values(),
      (name) => name === 'remarks' && this.values()['status'] !== 'REJECTED',
    ),
  );
  protected readonly touched = signal<Record<string, boolean>>({});
  protected readonly submission = new Submission();
  private hasFailed = false;
  protected readonly isClosed = computed(
    () => !!this.assignment().is_completed || this.submission.sending(),
  );

  private ask(studentId: Id): Observable<OfflineEvaluation> {
    return this.service.getOfflineAssignmentResponseSchema(this.assignment().id, studentId);
  }

  protected change(name: string, value: unknown): void {
    const values = { ...this.values(), [name]: value };
    this.drafts().update((drafts) => ({ ...drafts, [this.studentId()]: values }));
  }

  protected touch(...names: string[]): void {
    const touched = Object.fromEntries(names.map((name) => [name, true]));
    this.touched.update((before) => ({ ...before, ...touched }));
  }

  protected readonly isOff = (name: string) =>
    this.isClosed() || !isOn(this.schema(), name, this.values());
  protected readonly isWrong = (name: string) => !!this.touched()[name] && !!this.faults()[name];

  /** The limit that the marks keep, or break; nothing where they are no number. */
  protected readonly marksHint = computed(() => {
    const [key, { min, max }] = this.faults()['total_marks']?.[0] ?? [
      'assignments.errors.max',
      this.schema()['total_marks'] ?? {},
    ];
    if (key === 'assignments.errors.min')
      return this.texts.get('offline_assignment_evaluation.min', { min });
    return key === 'assignments.errors.max' && max != null
      ? this.texts.get('offline_assignment_evaluation.max', { max })
      : '';
  });
  protected readonly remarksFault = computed(() => {
    const [key, { minLength, maxLength }] = this.faults()['remarks']?.[0] ?? ['', {}];
    if (key === 'assignments.errors.min_length')
      return this.texts.get('offline_assignment_evaluation.remarks_min_chars', {
        chars: minLength,
      });
    if (key === 'assignments.errors.max_length')
      return this.texts.get('offline_assignment_evaluation.remarks_max_chars', {
        chars: maxLength,
      });
    return this.texts.get('offline_assignment_evaluation.required.');
  });

  /** Schools offer "0" where the record has 0. */
  protected readonly isSame = (status: unknown, other: unknown) => String(status) === String(other);
  /** "0" is handed in, others are written like names: "Accepted". */
  protected readonly statusText = (status: unknown): string =>
    `offline_assignment_evaluation.statuses.${String(status)}`;

  protected saveRemarks(): void {
    this.touch(...FIELDS);
    if (FIELDS.some((name) => this.faults()[name])) return;
    const studentId = this.studentId();
    const drafts = this.drafts();
    const assignmentId = this.assignment().id;
    const responseData = valuesToSend(this.schema(), this.values());
    // What was sent may have arrived, and only the reply got lost: then it is changed, not doubled.
    const stored = this.hasFailed ? this.ask(studentId) : of(this.evaluation.value()!);
    const request = stored.pipe(
      switchMap(({ data }) => {
        const responseId = data?.assignment_answer?.id;
        return responseId === undefined
          ? this.service.createOfflineAssignmentResponse({ assignmentId, studentId, responseData })
          : this.service.updateOfflineAssignmentResponse({ responseId, studentId, responseData });
      }),
    );
    this.submission
      .send(
        request.pipe(
          map(assertSuccess),
          tap({
            // Also when the form was folded meanwhile.
            next: () => drafts.update(({ [studentId]: _, ...others }) => others),
            error: () => (this.hasFailed = true),
          }),
        ),
        {
          toast: 'offline_assignment_evaluation.error_occured_while_submitting_the_response',
        },
      )
      .subscribe(() => {
        void this.common.presentToast(
          'offline_assignment_evaluation.successfully_submitted_the_response',
          2000,
        );
        this.saved.emit();
      });
  }
}

/** Marks or a grade, as the assignment has it. Whatever type the choices have, something is picked. */
function schemaFor(
  { total_marks, grade_awarded, status, ...others }: FormSchema,
  evaluationType: number | null | undefined,
): FormSchema {
  return {
    ...(status && { status: { ...status, type: 'select' } }),
    ...(total_marks && evaluationType === EVALUATION_TYPE_MARKS && { total_marks }),
    ...(grade_awarded &&
      evaluationType === EVALUATION_TYPE_GRADE && {
        grade_awarded: { ...grade_awarded, type: 'select' },
      }),
    ...others,
  };
}
