import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { allUploaded, AttachmentField } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { load } from '../../core/loading/load';
import { assertData } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { SendButton } from '../../core/loading/send-button';
import { SessionGuard } from '../../core/user/session-guard';
import { UserService } from '../../core/user/user.service';
import { ComposeMessageData, MessageService } from '../message.service';
import {
  IndividualPermissions,
  MessagePermissions,
  RecipientProfile,
  RecipientType,
  ThreadMessages,
} from '../models';
import { SendOnce } from './send-once';
import { messageToOf, SendTo, sendToOfBroadcast, sendToOfPerson } from './send-to';

interface PageState {
  /** The recipient of a personal message. The recipients of a broadcast are in `MessageService`. */
  user?: RecipientProfile;
  group?: RecipientType;
  messagePermissions?: MessagePermissions;
}

type FormValues = Omit<ComposeMessageData, 'attachments' | 'sendOnce'>;

/** The form for a message to one person, or for a broadcast. */
@Component({
  selector: 'page-compose-message',
  imports: [
    AttachmentField,
    FormField,
    IonButton,
    IonCheckbox,
    IonContent,
    IonInput,
    IonTextarea,
    LoadEnd,
    PageHeader,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './compose-message.page.html',
  styleUrl: './compose-message.page.css',
})
export class ComposeMessagePage {
  private readonly service = inject(MessageService);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly state = pageState<PageState>();

  readonly recipient = this.state.user;
  readonly isGroupMessage = !this.recipient?.recipientId;
  readonly group = this.state.group;
  readonly totalRecipients = this.service.getSelectedRecipientsCount();

  /** Only employees can write to a student and their guardians with one message. */
  private readonly mayOfferBoth =
    ['student', 'guardian'].includes(this.recipient?.role ?? '') &&
    inject(UserService).getRole() === 'employee';
  readonly permissions = load({
    params: () => (this.mayOfferBoth ? this.recipient!.recipientId : undefined),
    stream: (recipientId) =>
      this.service.getIndividualPermissions(recipientId).pipe(
        map(assertData('result')),
        map(({ result }) => new IndividualPermissions(result)),
      ),
    forbidden: 'stay',
  });
  readonly sendTo = computed(() =>
    this.isGroupMessage
      ? sendToOfBroadcast(this.group, this.state.messagePermissions)
      : sendToOfPerson(this.recipient?.role, this.permissions.value()),
  );

  private readonly values = linkedSignal<SendTo, FormValues>({
    source: this.sendTo,
    computation: ({ student, parent }, previous) => ({
      ...(previous?.value ?? { subject: '', message: '', enableReplies: !this.isGroupMessage }),
      messageStudent: student,
      messageParent: parent,
    }),
  });
  readonly fields = form(this.values);
  readonly attachments = signal<readonly AttachmentFile[]>([]);
  readonly changed = computed(
    () => !!this.values().subject || !!this.values().message || !!this.attachments().length,
  );

  private readonly sendOnce: SendOnce;
  readonly submission = new Submission();
  /** The user must wait for the permissions. Without them, `messageTo` would be "employee" even for a student. */
  readonly maySend = computed(
    () => allUploaded(this.attachments()) && !this.permissions.isLoading(),
  );

  constructor() {
    if (this.isGroupMessage && !this.service.getRecipientGroupArray().length)
      throw new Error('A broadcast was opened without recipients.');
    inject(SessionGuard).open({ userId: 'Account not found' });

    const draft = this.service.getComposeMessageData();
    this.sendOnce = draft?.sendOnce ?? new SendOnce(this.isGroupMessage);
    if (!draft) return;
    const { attachments, sendOnce: _, ...values } = draft;
    this.values.set(values);
    this.attachments.set(attachments);
    this.service.clearComposeMessageData();
  }

  editRecipients(): void {
    this.service.saveComposeMessageData({
      ...this.values(),
      attachments: this.attachments(),
      sendOnce: this.sendOnce,
    });
    void this.navigation.pop();
  }

  sendMessage(): void {
    const { subject, message, enableReplies, messageStudent, messageParent } = this.values();
    if (!subject.trim() || !message.trim())
      return void this.common.presentAlert('Enter a subject and message');
    const groups = this.group === RecipientType.Employees ? 'departments' : 'batches';
    const to = this.isGroupMessage
      ? { [groups]: this.service.getSelectedBroadcastRecipients() }
      : this.recipient!.recipientId;
    const request = this.sendOnce.send(to, {
      subject,
      message,
      canReply: enableReplies,
      messageTo: messageToOf({ student: messageStudent, parent: messageParent }),
      attachments: this.attachments(),
    });
    this.submission.send(request, { loader: 'Sending message' }).subscribe(({ message_thread }) => {
      // Empties the form, so that the app doesn't ask whether to discard the text while the page closes.
      this.values.update((values) => ({ ...values, subject: '', message: '' }));
      this.attachments.set([]);
      void this.openSent(message_thread);
    });
  }

  /** Discards the text without asking the user. */
  async leave(): Promise<void> {
    await this.navigation.navigateBack('/tabs/messages');
  }

  /** Opens the conversation above the list, so that the back button leads to the list. */
  private async openSent(thread?: object): Promise<void> {
    await this.leave();
    // The toast confirms that the message was sent, because the conversation may fail to load.
    void this.common.presentToast('toast.sent', 2000);
    if (!thread || this.isGroupMessage) return;
    const chat = { ...new ThreadMessages(thread) };
    await this.navigation.navigateForward('/tabs/messages/chat_box', { state: { chat } });
  }
}

const ComposeMessagePageModule: Routes = [{ path: '', component: ComposeMessagePage }];

export default ComposeMessagePageModule;
