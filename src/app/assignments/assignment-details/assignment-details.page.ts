/*
 * Shows one assignment and carries out what the user may do with it. The loaded record and the
 * changes made here are merged into one computed `assignment`, and the buttons and tabs are
 * derived from that, the role and the privileges. Publishing, unpublishing, completing and
 * deleting ask the user first and then go through the private `send`, which checks the reply and
 * loads the record again if the reply got lost. On success the page either updates its own state
 * or returns to the list. It also holds the unsaved evaluations of the students, so that they
 * outlive the forms.
 */
import {
  Component,
  computed,
  ElementRef,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { ellipsisVertical, send } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { CommentsSectionComponent } from '../../comments/comments-section';
import { CommonService } from '../../core/feedback/common.service';
import { afterLostReply, assertSuccess, Reply } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { HideIfLumoraEnabled } from '../../core/partner/lumora-visibility';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { UserService } from '../../core/user/user.service';
import { AssignmentProvider } from '../assignment.provider';
import { overdue } from '../overdue';
import { COMPLETE_QUESTION, DELETE_QUESTION, PUBLISH_QUESTION } from '../questions';
import { Assignment } from '../records';
import { AssignmentOverviewComponent } from './assignment-overview';
import { AssignmentResponseListComponent } from './assignment-response-list';
import { AttendeesListComponent } from './attendees-list';
import { Drafts } from './offline-evaluation-form';

type Tab = 'overview' | 'responses' | 'all_attendees';

/** An assignment. Employees publish, complete and evaluate it here, and students start their answer. */
@Component({
  selector: 'page-assignment-details',
  imports: [
    AssignmentOverviewComponent,
    AssignmentResponseListComponent,
    AttendeesListComponent,
    CommentsSectionComponent,
    HideIfLumoraEnabled,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonList,
    IonPopover,
    IonToolbar,
    LoadEnd,
    PageHeader,
    PageTabs,
    RenewalFailed,
    TranslatorPipe,
  ],
  templateUrl: './assignment-details.page.html',
  styleUrl: './assignment-details.page.css',
})
export class AssignmentDetailsPage {
  private readonly service = inject(AssignmentProvider);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);
  private readonly navigation = inject(NavController);
  private readonly state = pageState<{ assignmentId: Id; tab?: Tab }>('assignmentId');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Undefined while no response list is rendered, which is why its users go through `?.`.
   */
  private readonly answers = viewChild(AssignmentResponseListComponent);

  readonly icons = { ellipsisVertical, send };
  private readonly role = inject(UserService).getRole();
  readonly isEmployee = this.role === 'employee';
  readonly tab = signal<Tab>(this.state.tab ?? 'overview');
  readonly drafts = signal<Drafts>({});
  /**
   * Counting the keys is enough, because a form removes its student's entry once the values equal
   * the stored ones.
   */
  readonly hasDrafts = computed(() => Object.keys(this.drafts()).length > 0);
  /** Marks or a comment. The teacher can't send them after they complete or unpublish the assignment. */
  private readonly hasUnsaved = () => !!this.element.querySelector('.unsaved');

  readonly record = load({
    stream: () => this.service.getAssignmentWithCommentDetails(this.state.assignmentId),
    forbidden: 'stay',
    toast: 'assignment_overview.could_not_load_assignment_details',
  });
  /** Changes that the user has made here since the record was loaded. */
  private readonly changes = linkedSignal<unknown, Partial<Assignment>>({
    source: this.record.value,
    // Each newly loaded record resets the changes to none, so an old local change can't cover
    // newer data from the server.
    computation: () => ({}),
  });
  /**
   * The teacher has completed the assignment on this page. A record that was requested before doesn't know it
   * yet. Also hides "Unpublish" until the page opens again.
   */
  private readonly markedAsCompleted = signal(false);
  /**
   * Undefined until the record is loaded. The order of the spread matters: local changes win over
   * the record, and `is_completed` comes last so that neither can undo a completion made here. For
   * example, a record with `is_published: false` and the change `{ is_published: true }` counts as
   * published.
   */
  readonly assignment = computed((): Assignment | undefined => {
    const record = this.record.value()?.assignment;
    const is_completed = record?.is_completed || this.markedAsCompleted();
    return record && { ...record, ...this.changes(), is_completed };
  });
  /**
   * Also true while nothing is loaded, because both flags are undefined then. The buttons that
   * depend on it stay hidden at that time only because `hasPrivilege` is false without an
   * assignment.
   */
  private readonly isDraft = computed(
    () => !this.assignment()?.is_published && !this.assignment()?.is_completed,
  );
  private readonly isPublished = computed(() => this.assignment()?.is_published === true);
  readonly showEdit = computed(() => this.isDraft() && this.hasPrivilege('edit'));
  readonly showDelete = computed(() => this.isDraft() && this.hasPrivilege('destroy'));
  readonly canMarkAsComplete = computed(
    () => this.isPublished() && !this.assignment()?.is_completed && this.hasPrivilege('complete'),
  );
  /**
   * Looks at `markedAsCompleted` and not at `is_completed`, so an assignment that was already
   * completed when the page opened can still be unpublished.
   */
  readonly showUnpublish = computed(
    () => this.isPublished() && this.hasPrivilege('unpublish') && !this.markedAsCompleted(),
  );
  /**
   * Unpublishing is not counted here, so that privilege alone does not make this true.
   */
  readonly showMoreOptions = computed(
    () => this.showEdit() || this.showDelete() || this.canMarkAsComplete(),
  );

  /**
   * Only an explicit false turns this off. Missing flags count as true, and so does an assignment
   * that is not loaded yet.
   */
  readonly isAnsweredInApp = computed(() => {
    const { is_online, enable_submission } = this.assignment() ?? {};
    return is_online !== false && enable_submission !== false;
  });
  readonly tabs = computed(() =>
    tabsOf<Tab>(
      'assignments.assignment_details',
      'overview',
      ...(this.isAnsweredInApp() ? (['responses'] as const) : []),
      'all_attendees',
    ),
  );
  /**
   * Needs its own check that the assignment exists, because `isAnsweredInApp` is already true
   * before it is loaded.
   */
  readonly canAttend = computed(
    () =>
      this.role === 'student' &&
      !!this.assignment() &&
      !this.assignment()!.is_completed &&
      this.isAnsweredInApp(),
  );
  readonly isOverdue = overdue(this.assignment);

  readonly submission = new Submission();

  /**
   * The record and the answers are loaded separately, so either of them can be the one that is out
   * of date.
   */
  readonly isOutdated = computed(
    () => this.record.outdated() || !!this.answers()?.responses.outdated(),
  );

  constructor() {
    onReentry(() => this.reload());
  }

  reload(): void {
    // The teacher may have just accepted or rejected an answer, or published the assignment.
    this.record.reload({ afterSending: true });
    // Does nothing if the answers are not on screen.
    this.answers()?.responses.reload({ afterSending: true });
  }

  /** Returns to the list, which is still as the user left it. */
  readonly goBack = (): void => {
    void this.navigation.navigateBack('/assignments', { replaceUrl: true });
  };

  async publishAssignment(): Promise<void> {
    if (!(await this.common.confirm(PUBLISH_QUESTION))) return;
    this.send(
      this.service.publisAssignment(this.state.assignmentId),
      'assignment_details.failed_to_publish_the_assignment',
    ).subscribe(() => {
      this.showToast('assignment_details.successfully_published_the_assignment');
      // Set before the reload, so the buttons change at once. The change is dropped when the new
      // record arrives.
      this.changes.set({ is_published: true });
      this.tab.set('overview');
      this.reload();
    });
  }

  /** Unpublishing deletes all answers. So the question names their current number, which is loaded first. */
  async unPublishAssignment(): Promise<void> {
    // Asks about unsaved input before anything is requested, because this action ends by leaving
    // the page.
    if (!(await this.common.mayDiscard(this.hasUnsaved))) return;
    const { assignmentId } = this.state;
    const failureText = 'assignment_details.failed_to_unpublish_the_assignment';
    // This request only reads the number of answers; nothing is unpublished until the user
    // confirms in `unpublish`. If the reply has no `total_answers`, the question names 0.
    this.submission
      .send(this.service.getAssignment(assignmentId), {
        loader: 'Loading',
        toast: failureText,
      })
      .subscribe(({ total_answers: count = 0 }) => void this.unpublish(count, failureText));
  }

  private async unpublish(count: number, failureText: string): Promise<void> {
    // The message and the button text must follow the spread, or those of the publish question
    // would replace them.
    const isSure = await this.common.confirm({
      ...PUBLISH_QUESTION,
      message: this.texts.get('assignment_details.unpublish_warning', { count }),
      confirm: 'assignment_details.unpublish',
    });
    if (!isSure) return;
    this.send(this.service.unpublishAssignment(this.state.assignmentId), failureText).subscribe(
      () => {
        this.showToast('assignment_details.successfully_unpublished_the_assignment');
        this.goBack();
      },
    );
  }

  /**
   * Up to two questions come first: one about unsaved input, then the one about completing.
   * Declining either sends nothing.
   */
  async markAsComplete(): Promise<void> {
    if (!(await this.common.mayDiscard(this.hasUnsaved))) return;
    if (!(await this.common.confirm(COMPLETE_QUESTION))) return;
    this.send(
      this.service.completeAssignment(this.state.assignmentId),
      'assignment_details.failed_to_mark_as_completed',
    ).subscribe(() => {
      this.showToast('assignment_details.successfully_marked_as_completed');
      // Runs only after success, so a failed request leaves the drafts alone. An open evaluation
      // form starts again when the assignment becomes completed and looks for its draft then, so
      // the drafts are emptied before the flag is set.
      this.drafts.set({});
      this.markedAsCompleted.set(true);
    });
  }

  async deleteItem(): Promise<void> {
    if (!(await this.common.confirm(DELETE_QUESTION))) return;
    // `goBack` can be passed without a wrapper because it is an arrow function and keeps its
    // `this`.
    this.send(
      this.service.deleteAssignment(this.state.assignmentId),
      'assignment_details.could_not_delete_the_assignment',
    ).subscribe(this.goBack);
  }

  editAssignment(): void {
    // The form takes the place of this page in the browser history, so going back from it does not
    // lead here.
    void this.navigation.navigateForward('/assignment-create', {
      replaceUrl: true,
      state: { assignmentId: this.state.assignmentId, enableEditMode: true },
    });
  }

  /** Opens the answer if there is one already, for example after a tap on an old push. */
  openResponseCreatePage(): void {
    // Only the first answer is looked at. Without one, or before the assignment is loaded, the
    // page for a new answer opens.
    const answer = this.assignment()?.assignment_answers?.[0];
    if (answer)
      return void this.navigation.navigateForward(
        `/assignment-response-details/${encodeURIComponent(answer.id)}`,
      );
    void this.navigation.navigateForward('/assignment-response-create', {
      state: { assignmentId: this.state.assignmentId },
    });
  }

  /**
   * False while the assignment is not loaded or has no list of privileges, which keeps all buttons
   * that ask for one hidden.
   */
  private hasPrivilege(action: string): boolean {
    return !!this.assignment()?.privileges?.includes(action);
  }

  private send(request: Observable<Reply>, toast: string): Observable<Reply> {
    // `assertSuccess` comes first, so an error that it throws reaches the later steps like a
    // failed request, and the callers' success steps are skipped.
    const confirmed = request.pipe(
      map(assertSuccess),
      // The assignment may have changed. Then the page must offer other buttons.
      afterLostReply(() => this.record.reload({ afterSending: true })),
    );
    return this.submission.send(confirmed, { loader: 'Loading', toast });
  }

  private showToast(text: string): void {
    void this.common.presentToast(text, 2000);
  }
}

/**
 * An array of routes despite its name. The empty path puts the page directly at the address under
 * which these routes are loaded.
 */
const AssignmentDetailsPageModule: Routes = [{ path: '', component: AssignmentDetailsPage }];

export default AssignmentDetailsPageModule;
