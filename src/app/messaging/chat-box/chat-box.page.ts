import { Component, computed, effect, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { attach, documentOutline, ellipsisVertical } from 'ionicons/icons';
import { map, Observable, tap } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { AttachmentField } from '../../core/files/attachment-field';
import { FileLink } from '../../core/files/file-link';
import { assertData } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { sameId } from '../../core/models/model';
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
  groupMessagesByDate,
  lastMessages,
} from './conversation';
import { DeleteConversationPopover } from './delete-conversation-popover';
import { Writing } from './writing';

/** A conversation between two people. */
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
  readonly lastMessages = lastMessages;

  readonly chat = pageState<{ chat: ThreadMessages }>('chat').chat;
  readonly title = shownCounterpart(this.chat.replyTo).name;
  /** Tells the server which kind of conversation to delete. */
  readonly messageType = this.chat.isGroup ? 'response_conversation' : 'normal';

  readonly conversation = load({
    params: () => this.user.getAccessToken(),
    stream: () => this.loadConversation().pipe(tap((newest) => this.showNewMessage(newest))),
    forbidden: 'stay',
    // The page shows failures itself.
    toast: null,
  });
  readonly days = computed(() => groupMessagesByDate(this.conversation.value()?.messages ?? []));
  readonly recipientId = computed(
    () =>
      this.conversation.value()?.recipientId ??
      (this.chat.isGroup ? this.chat.recipientId : this.chat.replyTo?.recipientId) ??
      '',
  );

  readonly writing = new Writing({
    key: [this.user.getAccessToken(), this.chat.id, this.chat.recipientId].join(' '),
    loaded: this.conversation,
    loadNewest: () => this.loadConversation(),
    sendReply: ({ text, attachments }) =>
      this.service
        .replyMessage(text, this.chat.id, this.recipientId(), attachments)
        .pipe(map(assertData())),
    isOwn: (message) => this.isOwn(message),
  });

  constructor() {
    inject(SessionGuard).open({ masterUserId: 'Account not found' });
    onReentry(() => this.conversation.reload());
    const bus = inject(TopicBus);
    bus
      .on('chat:received')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.conversation.reload());
    // A push doesn't say which conversation it is about. So this page reports how many new messages it has loaded.
    const receivedCount = computed(
      () => this.conversation.value()?.messages?.filter((message) => !this.isOwn(message)).length,
    );
    let seenCount: number | undefined;
    effect(() => {
      const count = receivedCount();
      if (count === undefined) return;
      if (seenCount !== undefined && count > seenCount) bus.publish('chat:seen', count - seenCount);
      seenCount = count;
    });
  }

  isOwn({ senderId }: Pick<ChatMessage, 'senderId'>): boolean {
    return sameId(senderId, this.user.getMasterUserId());
  }

  sendTextMessage(): void {
    this.writing.send();
    this.showEnd();
  }

  private loadConversation(): Observable<ChatConversation> {
    const { id, isGroup, recipientId } = this.chat;
    const reply = isGroup
      ? this.service.loadResponseConversation(id, recipientId!)
      : this.service.loadMessages(id, 1);
    return reply.pipe(
      map(assertData('messages')),
      map((reply) => new ChatConversation(reply)),
    );
  }

  /** If a reload brings no new message, the user keeps their place among the older ones. */
  private showNewMessage({ messages }: ChatConversation): void {
    const shown = this.conversation.value()?.messages;
    // Two messages can have the same time, so their number counts, too.
    const isNew =
      messages?.length !== shown?.length ||
      messages?.at(-1)?.messageTime !== shown?.at(-1)?.messageTime;
    if (isNew) this.showEnd();
  }

  private showEnd(): void {
    void this.content()?.scrollToBottom();
  }
}

const ChatBoxPageModule: Routes = [{ path: '', component: ChatBoxPage }];

export default ChatBoxPageModule;
