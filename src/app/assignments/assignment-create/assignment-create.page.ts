/*
 * Lets teachers write a new assignment or edit an existing one, in a form built from the schema
 * that the server sends. The page state decides the mode, `config` loads what that mode needs, and
 * `form` is computed from it. `save` checks the fields, asks before publishing and sends the
 * values through `request`. If an earlier try failed, `request` first looks for a record that the
 * server may have stored after all, so that a retry updates it instead of creating a second one.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { clipboardOutline, send } from 'ionicons/icons';
import { catchError, defaultIfEmpty, forkJoin, map, Observable, of, switchMap, tap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { assertSuccess, listOf, Refusal, statusOf } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { HideIfLumoraEnabled } from '../../core/partner/lumora-visibility';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { filesToSend, isSentRecord } from '../lost-reply';
import { AssignmentEditConfig, AssignmentProvider } from '../assignment.provider';
import { PUBLISH_QUESTION } from '../questions';
import { Assignment, AssignmentSubject, SaveReply } from '../records';
import { SchemaFields } from '../schema-fields';
import { FormSchema, isScheduled, Values } from '../schema-form';
import { SchemaForm } from '../schema-form-state';

/** A new assignment needs `subject`. To edit an assignment, `assignmentId` is needed. */
interface PageState {
  subject?: AssignmentSubject;
  /** The scope of the list that will contain the new assignment: see `getAssignments`. */
  scope?: 'all' | '';
  privileges?: string[];
  enableEditMode?: boolean;
  assignmentId?: Id;
}

/** The form in which teachers write or edit an assignment. The server decides which fields it has. */
@Component({
  selector: 'page-assignment-create',
  imports: [
    HideIfLumoraEnabled,
    IonButton,
    IonContent,
    IonIcon,
    LoadEnd,
    PageHeader,
    SchemaFields,
    TranslatorPipe,
  ],
  templateUrl: './assignment-create.page.html',
})
export class AssignmentCreatePage {
  private readonly service = inject(AssignmentProvider);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);
  private readonly navigation = inject(NavController);
  private readonly fields = viewChild(SchemaFields);

  /**
   * Must be initialized before the fields below, which read it while the page is being
   * constructed.
   */
  readonly isEditMode = pageState<PageState>().enableEditMode === true;
  private readonly state = pageState<PageState>(this.isEditMode ? 'assignmentId' : 'subject');

  readonly config = load({
    stream: () => (this.isEditMode ? this.loadRecord() : this.loadSchema()),
    forbidden: 'stay',
    toast: this.isEditMode ? 'assignment_create.could_not_load_the_assignment' : undefined,
  });
  /**
   * Undefined until the configuration has loaded. A loaded subject takes precedence over the
   * `subject_id` in the values; a new assignment has no values yet and gets its subject this way.
   * Once there are answers, `formSchema` locks a field.
   */
  readonly form = computed(() => {
    const config = this.config.value();
    if (!config) return undefined;
    const { schema, values, attachments, totalAnswers, subject } = config;
    const stored = { ...values, subject_id: subject?.id ?? values['subject_id'] };
    return new SchemaForm(this.texts, formSchema(schema, !!totalAnswers), stored, attachments);
  });
  /**
   * Needs a loaded form, so read it only after `config` has a value. Being computed, it does no
   * work before that.
   */
  readonly isScheduled = computed(() => isScheduled(this.form()!.schema, this.form()!.values()));
  /**
   * Missing privileges count as none, so the right is denied while they are unknown.
   */
  readonly hasPrivilege = computed(
    () => !!this.config.value()?.privileges?.includes(this.isEditMode ? 'update' : 'create'),
  );
  /** On older servers, the form has no "Draft" button: the only button publishes the assignment. */
  readonly savesDrafts = computed(() => !!this.form()?.schema['additional_details']);

  readonly submission = new Submission();
  /** Assignments whose request has failed. The server may have saved them: see `findSaved`. */
  private readonly failedSaves: Values[] = [];
  /** The newest assignments of the subject before the user sends a new one. */
  private readonly assignmentsBefore = load({
    // Editing needs no such list, because the id of the record is known. For a new assignment, it
    // has to be loaded before the first try: a later list could already contain the assignment
    // just saved, which would then pass for an old one.
    params: () => (this.isEditMode ? undefined : true),
    stream: () => this.newestOfSubject(),
    forbidden: 'stay',
    toast: null,
  });
  readonly icons = { clipboardOutline, send };

  private loadSchema(): Observable<Omit<AssignmentEditConfig, 'id'>> {
    const { subject } = this.state;
    // `forkJoin` waits for both requests and fails if either does, so the form never appears with
    // only half of its configuration.
    return forkJoin({
      schema: this.service.getSchema(subject!.id),
      privileges: this.loadPrivileges(),
    }).pipe(map((loaded) => ({ ...loaded, subject, values: {}, attachments: [] })));
  }

  /** The list of assignments passes the privileges on. Before the list has loaded, they are missing. */
  private loadPrivileges(): Observable<AssignmentEditConfig['privileges']> {
    // An empty list is used as it is and means no rights; only a missing one causes a request.
    const { privileges } = this.state;
    return privileges
      ? of(privileges)
      : this.service.getAssignmentsPrivileges().pipe(map((loaded) => loaded?.actions));
  }

  private loadRecord(): Observable<AssignmentEditConfig> {
    return this.service.getEditConfigs(this.state.assignmentId!);
  }

  /**
   * Sends the form as a draft, as published or as scheduled, and then opens the details page. It
   * ends without sending if a field is wrong or the teacher does not confirm.
   */
  async save(publish: boolean): Promise<void> {
    const form = this.form()!;
    if (!this.fields()?.check()) return;
    // Read before the confirmation is awaited, so that the final message fits what was sent.
    const isScheduled = this.isScheduled();
    const value = form.toSend();
    // A scheduled assignment is sent as unpublished even if the teacher pressed "publish", and so
    // no question follows. Forms without this field are sent without it.
    if ('is_published' in value) value['is_published'] = publish && !isScheduled;
    if (value['is_published'] && !(await this.common.confirm(PUBLISH_QUESTION))) return;

    const failureText = publish
      ? 'assignment_details.failed_to_publish_the_assignment'
      : 'assignment_create.failed_to_save_the_assignment_as_draft';
    // `assertSaved` stands outside `request`, so a reply that it rejects is not put on the list of
    // failed saves: the server did answer, and there is nothing to search for. Only a `Refusal`
    // opens the alert with reasons.
    const saved = this.request(value).pipe(
      map(assertSaved),
      tap({
        error: (error) => error instanceof Refusal && this.showReasons(error, failureText),
      }),
    );
    this.submission
      .send(saved, { loader: 'Loading', toast: failureText, refused: null })
      .subscribe(({ assignment }) => {
        void this.common.presentToast(savedText(publish, isScheduled), 2000);
        // Replaces the form in the history, so that going back does not return to it. If the reply
        // contains no assignment, the id from the page state is used.
        void this.navigation.navigateForward('/assignment-details', {
          replaceUrl: true,
          state: {
            assignmentId: assignment?.id ?? this.state.assignmentId,
            privileges: assignment?.privileges,
          },
        });
      });
  }

  private showReasons({ reply }: Refusal, failureText: string): void {
    // If the server names no reasons, the general text takes their place; otherwise the reasons
    // stand alone.
    const reasons = (reply as SaveReply).errors?.base ?? [];
    const message = reasons.length ? null : this.texts.get(failureText);
    void this.common.presentAlert('Error', message, reasons);
  }

  private request(value: Values): Observable<SaveReply> {
    const form = this.form()!;
    // After a failure, the record is searched for first. If found, it is updated, and
    // `filesToSend` compares the form's files with those the record has by now, so that arrived
    // files are not sent twice. If not, the assignment is created as on the first try.
    const request = this.failedSaves.length
      ? this.findSaved().pipe(
          switchMap((record) =>
            record
              ? this.service.updateAssignment(record.id, {
                  ...value,
                  attachments: filesToSend(form.files(), form.stored(), record.attachments),
                })
              : this.service.createAssignment(value),
          ),
        )
      : this.isEditMode
        ? this.service.updateAssignment(this.state.assignmentId!, value)
        : this.service.createAssignment(value);
    // Every failed version is kept, because the teacher may change the form between tries: if the
    // first one was stored and the second is being sent, only the first matches the record.
    return request.pipe(tap({ error: () => this.failedSaves.push(value) }));
  }

  /**
   * Finds the assignment if the server has saved it although the reply got lost. Assignments that existed
   * before are left out, because teachers give the same assignment to the same students again.
   */
  private findSaved(): Observable<AssignmentEditConfig | undefined> {
    // The id is known here, so the record is loaded whatever it contains; its current files are
    // what matters.
    if (this.isEditMode) return this.loadRecord();
    const before = this.assignmentsBefore.value();
    // Without the earlier list, old and new assignments cannot be told apart, so none is claimed
    // as found and a new one is created.
    if (!before) return of(undefined);
    const titles = this.failedSaves.map((sent) => sent['title']);
    // Titles narrow the list down before the full records are loaded and compared. With no
    // candidates, `forkJoin` completes without a value; `defaultIfEmpty` supplies an empty list,
    // since otherwise the save would end without sending anything.
    return this.newestOfSubject().pipe(
      map((newest) =>
        newest.filter(
          ({ id, title }) => titles.includes(title) && !before.some((old) => old.id === id),
        ),
      ),
      switchMap((candidates) =>
        forkJoin(candidates.map(({ id }) => this.service.getEditConfigs(id))).pipe(
          defaultIfEmpty([]),
        ),
      ),
      map((records) =>
        records.find((record) => this.failedSaves.some((sent) => isSentRecord(sent, record))),
      ),
      catchError((error: unknown) => {
        // If the server refuses the list, send the assignment anyway. If it is down, the user can retry.
        const status = statusOf(error) ?? 200;
        // Status 0 or 503 is thrown on, and the retry counts as failed. With 403, or an error
        // without a status, the search gives up and the assignment is created.
        if (status === 0 || status >= 500) throw error;
        return of(undefined);
      }),
    );
  }

  private newestOfSubject(): Observable<Assignment[]> {
    // Only for new assignments, as the state has a subject only then for certain; `findSaved`
    // returns earlier in edit mode.
    const { subject, scope } = this.state;
    return this.service
      .getAssignments(1, scope, { subject_id: [subject!.id] })
      .pipe(map(assertSuccess), map(listOf('assignments')));
  }
}

/**
 * Removes the lists of the editor's images, because the app never sends them. After the first answer, the
 * teacher can no longer change `enable_submission`.
 */
function formSchema(
  { redactor_to_update: _, redactor_to_delete: __, ...schema }: FormSchema,
  isAnswered: boolean,
): FormSchema {
  // Copies the schema and the field instead of changing them, so the loaded configuration stays as
  // it was. A schema without this field is returned without a lock.
  const { enable_submission } = schema;
  return isAnswered && enable_submission
    ? { ...schema, enable_submission: { ...enable_submission, locked: true } }
    : schema;
}

function assertSaved(reply: SaveReply): SaveReply {
  // Accepts either spelling of the flag. A reply with neither set to true counts as refused, even
  // if its HTTP status was fine.
  if (reply.success !== true && reply.sucess !== true) throw new Refusal(reply);
  return reply;
}

function savedText(publish: boolean, isScheduled: boolean): string {
  // Scheduling is tested first because it overrides `publish`: such an assignment is not published
  // yet, whichever button was pressed.
  if (isScheduled) return 'assignment_create.successfully_scheduled_publish_the_assignment';
  return publish
    ? 'assignment_details.successfully_published_the_assignment'
    : 'assignment_create.successfully_saved_the_assignment_as_draft';
}

const AssignmentCreatePageModule: Routes = [{ path: '', component: AssignmentCreatePage }];

export default AssignmentCreatePageModule;
