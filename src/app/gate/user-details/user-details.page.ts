/*
 * Loads one record, shows it as a list of facts, and offers the changes that its status and the
 * server's list of actions allow. `details` is the only source: the record, the name, the facts
 * and the permissions are computed from it and follow each reload. Changes go through `send`,
 * which shows a toast and leaves the page after a success. `answer` and `delete` ask for
 * confirmation first. A refusal while loading also leads out through `leaving`.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { trashOutline } from 'ionicons/icons';
import { map, Observable, of, tap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import {
  afterLostReply,
  assertData,
  assertSuccessFlag,
  Refusal,
  Reply,
} from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { SendButton } from '../../core/loading/send-button';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { Outside } from '../../core/platform/outside';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DateField } from '../../core/ui/date-field';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { currentTime } from '../current-time';
import { GATE_KINDS, GateKind, GateRecord, personNameOf } from '../gate';
import { GateDetailsReply, GateManagementService, recordPath } from '../gate-management.service';
import { Leaving } from '../leaving';
import { factsOf, isPending } from './facts';

/**
 * An entry, a pass or a visit. The page can record the return for a pending pass, and approve or deny a
 * pending visit.
 */
@Component({
  selector: 'page-user-details',
  imports: [
    DateField,
    IonButton,
    IonContent,
    IonIcon,
    LoadEnd,
    PageHeader,
    RenewalFailed,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './user-details.page.html',
  styleUrl: './user-details.page.css',
})
export class UserDetailsPage {
  private readonly service = inject(GateManagementService);
  private readonly common = inject(CommonService);
  private readonly outside = inject(Outside);
  private readonly texts = inject(Texts);

  /**
   * Must stay above `type`, `kind` and `path`: fields are set from top to bottom, and each of
   * these needs the one before.
   */
  private readonly state = pageState<{ id: Id; type: GateKind }>('id', 'type');
  readonly type = this.state.type;
  private readonly kind = GATE_KINDS[this.type];
  private readonly path = recordPath(this.kind.path, this.state.id);
  /** The server has refused to send the record. A retry would not help, so the page closes. */
  private readonly isRefused = signal(false);
  /**
   * The permission is passed as a function because `details` is created further down and its
   * actions are known only after loading.
   */
  private readonly leaving = new Leaving(this.type, () => this.may('index'));
  readonly trashOutline = trashOutline;

  readonly details = load({
    stream: () =>
      this.reply().pipe(
        map(assertSuccessFlag),
        tap({ error: (error) => error instanceof Refusal && this.closeAfterRefusal() }),
        map(({ data, privileges }) => {
          // This is a plain error and not a `Refusal`, so it doesn't close the page.
          if (!data) throw new Error('The reply has no record.');
          return { record: new GateRecord(data), actions: privileges?.actions ?? [] };
        }),
      ),
    // The `tap` above has already set the flag when the error gets here, so a refusal has its own
    // text. For other errors, undefined leaves the choice to `load`.
    toast: () => (this.isRefused() ? 'toast.permission_denied' : undefined),
  });
  readonly record = computed(() => this.details.value()?.record);
  /**
   * Undefined until the record is loaded. After that, a record without a person's name gets the
   * text for a deleted user.
   */
  readonly name = computed(() => {
    const record = this.record();
    return (
      record && (personNameOf(this.type, record) ?? this.texts.get('gate_management.deleted_user'))
    );
  });
  readonly facts = computed(() => {
    const record = this.record();
    return (
      record && factsOf(this.type, record, (key, fallback) => this.texts.get(key, null, fallback))
    );
  });
  readonly mayDelete = computed(() => this.may('destroy'));
  /**
   * Both conditions are needed. An approved visit can't be answered again even if the action is
   * allowed, and a `userEntry` is never pending.
   */
  readonly mayUpdate = computed(
    () => isPending(this.type, this.record()) && this.may(this.kind.updateAction),
  );

  readonly timeIn = currentTime();
  readonly submission = new Submission();
  /**
   * Also covers the time between a successful change and the closing of the page, when `sending`
   * alone may already be false.
   */
  readonly isBusy = computed(() => this.submission.sending() || this.leaving.isClosing());

  constructor() {
    onReentry(() => this.details.reload());
  }

  private reply(): Observable<GateDetailsReply> {
    // Without a path there is nothing to request. The made-up reply has `success: 0` and runs
    // through the same checks as one from the server.
    return this.path ? this.service.getDetails(this.path) : of({ success: 0, data: {} });
  }

  private closeAfterRefusal(): void {
    this.isRefused.set(true);
    this.leaving.leaveSoon();
  }

  /**
   * False while nothing is loaded, so no change is offered before the server has named the allowed
   * actions.
   */
  private may(action: string): boolean {
    return !!this.details.value()?.actions.includes(action);
  }

  updateTime(): void {
    // Turns false into undefined, so the service receives either true or no value.
    const twoWay = this.record()?.twoWay || undefined;
    this.send(
      this.service.updateGatePass(this.state.id, { timeIn: this.timeIn(), twoWay }),
      'status.completed',
    );
  }

  async answer(status: 'approved' | 'denied'): Promise<void> {
    // The text keys don't follow the status: `denied` asks with `manual_reject_title` and
    // `manual_reject_message`, but its toast is `status.denied`.
    const question = `gate_management.manual_${status === 'approved' ? 'approval' : 'reject'}`;
    if (await this.confirm(`${question}_title`, `${question}_message`))
      this.send(this.service.manualApproval(this.state.id, status), `status.${status}`);
  }

  /**
   * `send` accepts a reply that lacks `success`, so the flag is checked here before the request is
   * handed over. The `!` relies on `mayDelete`: without a path, the made-up reply names no
   * actions, and `mayDelete` stays false.
   */
  async delete(): Promise<void> {
    const field = this.texts.get(this.kind.name);
    const message = this.texts.get('gate_management.delete_entry_message', { field });
    if (await this.confirm('alert.msg_are_you_sure', message))
      this.send(
        this.service.deleteEntry(this.path!).pipe(map(assertSuccessFlag)),
        this.texts.get('toast.successfully_deleted', { field }),
      );
  }

  readonly goToRecords = () => void this.leaving.goToRecords();

  openLink(link: string): void {
    void this.outside.openInBrowser(link);
  }

  private confirm(header: string, message: string): Promise<boolean> {
    const [confirm, cancel] = ['alert.btn_ok', 'alert.btn_cancel'];
    return this.common.confirm({ header, message, confirm, cancel });
  }

  private send(request: Observable<Reply>, toast: string): void {
    const change = request.pipe(
      // Replies to an approval or to a return may lack `success`.
      map(assertData()),
      afterLostReply(() => this.details.reload({ afterSending: true })),
    );
    // Only a success gets to this callback. After an error there is no toast from here and the
    // page stays open, so the user can try again.
    this.submission.send(change, { loader: 'loading' }).subscribe(() => {
      // If the list can't be reloaded, only this toast says that the server has the change.
      void this.common.presentToast(toast, 2000);
      this.leaving.leaveSoon();
    });
  }
}

const UserDetailsPageModule: Routes = [{ path: '', component: UserDetailsPage }];

export default UserDetailsPageModule;
