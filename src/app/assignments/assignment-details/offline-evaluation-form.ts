import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  untracked,
  WritableSignal,
} from '@angular/core';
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
import { Entry, Faults, firstFault, looksSame, PlainForm } from '../../core/ui/plain-form';
import { LoadFailed } from '../../core/loading/load-failed';
import { SendButton } from '../../core/loading/send-button';
import { AssignmentProvider, OfflineEvaluation } from '../assignment.provider';
import { Assignment, EVALUATION_TYPE_GRADE, EVALUATION_TYPE_MARKS } from '../records';
import { faultsOf, FormSchema, isEnabled, startValues, Values, valuesToSend } from '../schema-form';

/** Unsaved evaluations, by the id of the student. */
export type Drafts = Record<Id, Values>;

const REQUIRED = 'offline_assignment_evaluation.required.';
/** The texts of this form for the errors of `faultsOf`. All other errors have the text `REQUIRED`. */
const ERROR_TEXTS: Record<string, string> = {
  'assignments.errors.min': 'offline_assignment_evaluation.min',
  'assignments.errors.max': 'offline_assignment_evaluation.max',
  'assignments.errors.min_length': 'offline_assignment_evaluation.remarks_min_chars',
  'assignments.errors.max_length': 'offline_assignment_evaluation.remarks_max_chars',
};

/** The form in which a teacher evaluates work that a student has handed in outside the app. */
@Component({
  selector: 'offline-assignment-evaluation-form',
  imports: [
    Entry,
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
  private readonly showFirstFault = firstFault();

  readonly assignment = input.required<Assignment>();
  readonly studentId = input.required<Id>();
  /** Owned by the page, because this form is removed when the teacher closes the row. */
  readonly drafts = input.required<WritableSignal<Drafts>>();
  readonly saved = output();

  protected readonly evaluation = load({
    params: this.studentId,
    stream: (studentId) => this.loadEvaluation(studentId),
    forbidden: 'stay',
    toast: null,
  });
  protected readonly schema = computed(() =>
    schemaFor(this.evaluation.value()?.schema ?? {}, this.assignment().evaluation_type),
  );
  private readonly storedValues = computed(() =>
    startValues(this.schema(), { ...this.evaluation.value()?.data?.assignment_answer }),
  );
  protected readonly isCompleted = computed(() => !!this.assignment().is_completed);
  protected readonly form = new PlainForm<Values>(
    () => {
      // When the teacher completes the assignment, the page removes the drafts. So the form must start again.
      this.isCompleted();
      return untracked(() => this.drafts()()[this.studentId()]) ?? this.storedValues();
    },
    (values) => this.faultsIn(values),
  );
  protected readonly submission = new Submission();
  protected readonly isReadOnly = computed(() => this.isCompleted() || this.submission.sending());

  constructor() {
    effect(() => {
      if (!this.evaluation.value()) return;
      const id = this.studentId();
      const values = this.form.values();
      const isStored = !this.submission.unconfirmed() && looksSame(values, this.storedValues());
      untracked(this.drafts).update(({ [id]: _, ...others }) =>
        isStored ? others : { ...others, [id]: values },
      );
    });
  }

  private loadEvaluation(studentId: Id): Observable<OfflineEvaluation> {
    return this.service.getOfflineAssignmentResponseSchema(this.assignment().id, studentId);
  }

  private faultsIn(values: Values): Faults<Values> {
    const faults = faultsOf(
      this.schema(),
      values,
      (name) => name === 'remarks' && values['status'] !== 'REJECTED',
    );
    return Object.fromEntries(
      Object.entries(faults).map(([name, [[key, limits]]]) => {
        const { minLength, maxLength = minLength } = limits;
        return [
          name,
          this.texts.get(ERROR_TEXTS[key] ?? REQUIRED, { ...limits, chars: maxLength }),
        ];
      }),
    );
  }

  protected readonly maximum = computed(() => {
    const { max } = this.schema()['total_marks'] ?? {};
    return max == null ? '' : this.texts.get('offline_assignment_evaluation.max', { max });
  });
  protected readonly isDisabled = (name: string) =>
    this.isReadOnly() || !isEnabled(this.schema(), name, this.form.values());

  /** Some servers offer the status "0" as a text, but the record has the number 0. */
  protected readonly isSameStatus = (status: unknown, other: unknown) =>
    String(status) === String(other);
  /** If the dictionary lacks a status, its words start with capital letters: "In Progress". */
  protected readonly statusText = (status: unknown): string => {
    const key = `offline_assignment_evaluation.statuses.${String(status)}`;
    const name = String(status).toLowerCase();
    return this.texts.get(
      key,
      null,
      name.replace(/(^| )./g, (first) => first.toUpperCase()),
    );
  };

  protected saveRemarks(): void {
    if (!this.form.check()) return this.showFirstFault();
    const studentId = this.studentId();
    const drafts = this.drafts();
    const assignmentId = this.assignment().id;
    const responseData = valuesToSend(this.schema(), this.form.values());
    // The server may have saved the evaluation although the reply got lost. Then update this evaluation.
    const stored = this.submission.unconfirmed()
      ? this.loadEvaluation(studentId)
      : of(this.evaluation.value()!);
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
          // Must also run if the teacher has closed the row meanwhile.
          tap(() => drafts.update(({ [studentId]: _, ...others }) => others)),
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

/**
 * Keeps the field for the marks or for the grade, depending on the assignment. The type of status and grade
 * becomes "select", because some servers send other types for these choices.
 */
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
