import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { map, Observable, of, switchMap, tap } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { LoadFailed } from '../../core/loading/load-failed';
import { SendButton } from '../../core/loading/send-button';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { HideIfLumoraEnabled } from '../../core/partner/lumora-visibility';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { filesToSend } from '../lost-reply';
import { AssignmentOverviewComponent } from '../assignment-details/assignment-overview';
import { AnswerSaved, AssignmentProvider, EditConfig } from '../assignment.provider';
import { SchemaFields } from '../schema-fields';
import { Values } from '../schema-form';
import { SchemaForm } from '../schema-form-state';
import { answerSchema, answerToSend } from './answer';

/** A new answer needs `assignmentId`. To edit an answer, `responseId` is needed. */
interface PageState {
  assignmentId?: Id;
  enableEditMode?: boolean;
  responseId?: Id;
}

/** The form in which students answer an assignment or edit their answer. */
@Component({
  selector: 'page-assignment-response-create',
  imports: [
    AssignmentOverviewComponent,
    HideIfLumoraEnabled,
    IonButton,
    IonContent,
    LoadEnd,
    LoadFailed,
    PageHeader,
    RowSkeletons,
    SchemaFields,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './assignment-response-create.page.html',
  styles: `
    schema-fields {
      margin-block-start: var(--space-m);
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class AssignmentResponseCreatePage {
  private readonly service = inject(AssignmentProvider);
  private readonly texts = inject(Texts);
  private readonly navigation = inject(NavController);
  private readonly bus = inject(TopicBus);
  private readonly content = viewChild.required(IonContent);
  private readonly fields = viewChild(SchemaFields);
  private readonly fieldsElement = viewChild<unknown, ElementRef<HTMLElement>>(SchemaFields, {
    read: ElementRef,
  });

  private readonly isEditMode = pageState<PageState>().enableEditMode === true;
  private readonly state = pageState<PageState>(this.isEditMode ? 'responseId' : 'assignmentId');

  readonly config = load({
    stream: (): Observable<Omit<EditConfig, 'id'> & { assignmentId?: Id }> =>
      this.isEditMode
        ? this.service.getResponseEditConfigs(this.state.responseId!)
        : this.service
            .getNewAssignmentResponseSchema(this.state.assignmentId!)
            .pipe(map((schema) => ({ schema, values: {}, attachments: [] }))),
    forbidden: 'stay',
  });
  private readonly assignmentId = computed(
    () => this.config.value()?.assignmentId ?? this.state.assignmentId,
  );
  readonly record = load({
    params: this.assignmentId,
    stream: (id) => this.service.getAssignmentWithCommentDetails(id),
    forbidden: 'stay',
    toast: 'assignment_overview.could_not_load_assignment_details',
  });
  readonly form = computed(() => {
    const config = this.config.value();
    return (
      config &&
      new SchemaForm(this.texts, answerSchema(config.schema), config.values, config.attachments)
    );
  });

  readonly submission = new Submission();

  constructor() {
    // Scrolls to the form once, because a long assignment above it can fill the whole screen.
    const scrolling = afterRenderEffect(() => {
      const form = this.fieldsElement()?.nativeElement;
      if (!form || this.record.isLoading()) return;
      void this.content().scrollToPoint(0, form.offsetTop);
      scrolling.destroy();
    });
  }

  submitResponse(): void {
    if (!this.fields()?.check()) return;
    const answer = answerToSend(this.config.value()!.schema, this.form()!.toSend());
    const saved = this.request(answer).pipe(
      map(({ assignment_answer: { id } }) => id),
      tap(() => this.bus.publish('assignment:answered', this.assignmentId())),
    );
    this.submission.send(saved, { loader: 'Loading' }).subscribe((id) => {
      void this.navigation.navigateForward(
        `/assignment-response-details/${encodeURIComponent(id)}`,
        { replaceUrl: true, state: { isSent: true } },
      );
    });
  }

  private request(answer: Values): Observable<AnswerSaved> {
    const { assignmentId, responseId } = this.state;
    const submit = () => this.service.submitAssignmentResponse(assignmentId!, answer);
    if (!this.submission.unconfirmed())
      return this.isEditMode
        ? this.service.updateAssignmentResponse(responseId!, answer)
        : submit();
    // The server may have saved the answer although the reply got lost. Then update this answer.
    const savedAnswerId = this.isEditMode
      ? of(responseId)
      : this.service
          .getAssignment(assignmentId!)
          .pipe(map(({ assignment_answers: answers }) => answers?.[0]?.id));
    return savedAnswerId.pipe(
      switchMap((id) => (id === undefined ? submit() : this.update(id, answer))),
    );
  }

  private update(answerId: Id, answer: Values): Observable<AnswerSaved> {
    const form = this.form()!;
    return this.service.getResponseEditConfigs(answerId).pipe(
      switchMap(({ attachments }) =>
        this.service.updateAssignmentResponse(answerId, {
          ...answer,
          attachments: filesToSend(form.files(), form.stored(), attachments),
        }),
      ),
    );
  }
}

const AssignmentResponseCreatePageModule: Routes = [
  { path: '', component: AssignmentResponseCreatePage },
];

export default AssignmentResponseCreatePageModule;
