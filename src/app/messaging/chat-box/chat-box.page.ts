import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { attach, documentOutline, ellipsisVertical } from 'ionicons/icons';
import { catchError, map, tap } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { allUploaded, AttachmentField } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { FileLink } from '../../core/files/file-link';
import { assertData } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { CommentBox } from '../../core/ui/comment-box';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { ServerMarkup } from '../../core/ui/server-markup';
import { SessionGuard } from '../../core/user/session-guard';
import { UserService } from '../../core/user/user.service';
import { shownCounterpart } from '../counterpart';
import { MessageService } from '../message.service';
import { ThreadMessages } from '../models';
import {
  attachmentsOf,
  ChatConversation,
  ChatMessage,
  endOf,
  groupMessagesByDate,
} from './conversation';
import { DeleteConversationPopover } from './delete-conversation-popover';

/** A message that the conversation does not hold yet. */
interface Outgoing {
  text: string;
  attachments: readonly AttachmentFile[];
  /** Once it has been sent: the conversation that stood then. */
  standing?: ChatConversation;
}

/** What two people write to each other. */
@Component({
  selector: 'page-chat-box',
  imports: [
    AttachmentField,
    CommentBox,
    CustomDateFormatPipe,
    DeleteConversationPopover,
    FileLink,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    IonToolbar,
    LoadEnd,
    MoreRows,
    PageHeader,
    RenewalFailed,
    ServerMarkup,
    TranslatorPipe,
  ],
  templateUrl: './chat-box.page.html',
  styleUrl: './chat-box.page.css',
})
export class ChatBoxPage {
  private readonly service = inject(MessageService);
  private readonly user = inject(UserService);
  private readonly content = viewChild(IonContent);
  readonly attachmentField = viewChild(AttachmentField);

  readonly icons = { attach, documentOutline, ellipsisVertical };
  readonly attachmentsOf = attachmentsOf;
  readonly endOf = endOf;

  readonly chat = pageState<{ chat: ThreadMessages }>('chat').chat;
  readonly title = shownCounterpart(this.chat.replyTo).name;
  /** What comes back from a broadcast is a conversation of another kind. */
  readonly messageType = this.chat.isGroup ? 'response_conversation' : 'normal';

  readonly conversation = load({
    params: () => this.user.getAccessToken(),
    stream: () =>
      (this.chat.isGroup
        ? this.service.loadResponseConversation(this.chat.id, this.chat.recipientId!)
        : this.service.loadMessages(this.chat.id, 1)
      ).pipe(
        map(assertData('messages')),
        map((reply) => new ChatConversation(reply)),
        tap(() => this.showEnd()),
      ),
    forbidden: 'stay',
    // The page tells of it itself.
    toast: null,
  });
  readonly days = computed(() => groupMessagesByDate(this.conversation.value()?.messages ?? []));
  readonly recipientId = computed(
    () =>
      this.conversation.value()?.recipientId ??
      (this.chat.isGroup ? this.chat.recipientId : this.chat.replyTo?.recipientId) ??
      '',
  );

  readonly message = signal('');
  readonly attachments = signal<readonly AttachmentFile[]>([]);
  readonly maySend = computed(() =>
    this.attachments().length ? allUploaded(this.attachments()) : !!this.message(),
  );
  readonly submission = new Submission();
  private readonly outgoing = signal<readonly Outgoing[]>([]);
  /** They stand at the end until the conversation has come anew: nobody writes them again. */
  readonly underWay = computed(() =>
    this.outgoing().filter(({ standing }) => !standing || standing === this.conversation.value()),
  );

  constructor() {
    inject(SessionGuard).open({ masterUserId: 'Account not found' });
    const bus = inject(TopicBus);
    bus
      .on('chat:received')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.conversation.reload());
    // A push doesn't tell into which chat a message has come: this one sees what is new in it.
    const received = computed(
      () => this.conversation.value()?.messages?.filter((one) => !this.isOwn(one)).length,
    );
    let seen: number | undefined;
    effect(() => {
      const count = received();
      if (count === undefined) return;
      if (seen !== undefined && count > seen) bus.publish('chat:seen', count - seen);
      seen = count;
    });
  }

  isOwn({ senderId }: ChatMessage): boolean {
    return String(senderId) === String(this.user.getMasterUserId());
  }

  sendTextMessage(): void {
    const sent: Outgoing = { text: this.message(), attachments: this.attachments() };
    const others = this.underWay();
    this.outgoing.set([...others, sent]);
    this.write('', []);
    this.showEnd();
    this.submission
      .send(
        this.service
          .replyMessage(sent.text, this.chat.id, this.recipientId(), sent.attachments)
          .pipe(
            map(assertData()),
            catchError((error: unknown) => {
              this.outgoing.set(others);
              this.write(sent.text, sent.attachments);
              // Where only the answer got lost, the message stands there, and nobody sends it again.
              this.conversation.reload();
              throw error;
            }),
          ),
      )
      .subscribe(() => {
        this.outgoing.set([...others, { ...sent, standing: this.conversation.value() }]);
        this.conversation.reload();
      });
  }

  private write(text: string, attachments: readonly AttachmentFile[]): void {
    this.message.set(text);
    this.attachments.set(attachments);
  }

  private showEnd(): void {
    void this.content()?.scrollToBottom();
  }
}

const ChatBoxPageModule: Routes = [{ path: '', component: ChatBoxPage }];

export default ChatBoxPageModule;
