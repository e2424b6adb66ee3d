import { computed, DestroyRef, effect, inject, Service, signal, untracked } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, Observable, throwError } from 'rxjs';
import { allUploaded } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { Outdated } from '../../core/http/reply';
import { Loaded } from '../../core/loading/load';
import { Submission } from '../../core/loading/submission';
import { ChatConversation, countSameContent, hasSameContent, MessageContent } from './conversation';

export interface Outgoing extends MessageContent {
  attachments: readonly AttachmentFile[];
  /** How many messages with the same content the conversation contained before this one. */
  countBefore: number;
  /** The last attempt failed. The server may have received the message anyway. */
  failed?: boolean;
  /** The conversation that the page showed when the message was sent. Undefined while the message is in flight. */
  conversationWhenSent?: ChatConversation;
}

/** Messages that could not be sent. They stay here when the user leaves the conversation. */
@Service()
export class UnsentMessages {
  private readonly messages = signal<readonly { key: string; message: Outgoing }[]>([]);

  /** The messages of a conversation, oldest first. */
  of(key: string): Outgoing[] {
    return this.messages()
      .filter((entry) => entry.key === key)
      .map(({ message }) => message);
  }

  add(key: string, message: Outgoing): void {
    this.messages.update((all) => [...all, { key, message }]);
  }

  remove(message: Outgoing): void {
    this.messages.update((all) => all.filter((entry) => entry.message !== message));
  }
}

interface Conversation {
  /** Unique to this conversation and this account. */
  key: string;
  loaded: Loaded<ChatConversation>;
  loadNewest(): Observable<ChatConversation>;
  sendReply(message: Outgoing): Observable<unknown>;
  isOwn(message: { senderId: string | number }): boolean;
}

/**
 * The messages that the user writes, until the loaded conversation contains them.
 *
 * Sending empties the text field at once, so that the user can type the next message or leave. A message that
 * fails returns to the text field. If the user has typed something else there, the message shows below the
 * conversation, with a button to retry. If the message has arrived and only the server's reply was lost, the
 * app finds the message in the conversation and doesn't send it again.
 */
export class Writing {
  private readonly unsent = inject(UnsentMessages);
  private readonly destroyRef = inject(DestroyRef);
  private readonly submission = new Submission();
  readonly sending = this.submission.sending;

  readonly text = signal('');
  readonly attachments = signal<readonly AttachmentFile[]>([]);
  readonly isEmpty = computed(() => !this.text() && !this.attachments().length);
  readonly maySend = computed(
    () => !this.isEmpty() && allUploaded(this.attachments()) && !this.sending(),
  );

  private readonly outgoing = signal<readonly Outgoing[]>([]);
  /** Messages in flight, and sent ones until the conversation contains them or is reloaded. */
  private readonly unconfirmed = computed(() => {
    const loaded = this.conversation.loaded.value();
    return this.outgoing().filter(
      (message) =>
        (!message.conversationWhenSent || message.conversationWhenSent === loaded) &&
        !this.contains(loaded, message),
    );
  });
  /** The messages that the page shows below the loaded conversation. */
  readonly pending = computed(() => {
    const { key, loaded } = this.conversation;
    const failed = this.unsent.of(key).filter((message) => !this.contains(loaded.value(), message));
    return [...failed, ...this.unconfirmed()];
  });
  /** The failed message that has returned to the text field. */
  private readonly returned = signal<Outgoing | undefined>(undefined);

  constructor(private readonly conversation: Conversation) {
    effect(() => {
      const [message] = this.unsent.of(conversation.key);
      // The effect doesn't track `isEmpty`. Otherwise, a message would return as soon as the user has emptied the
      // field, and the delete key that they still press would delete the message too.
      if (!message || !untracked(this.isEmpty)) return;
      this.unsent.remove(message);
      this.setInput(message);
      this.returned.set(message);
    });
    effect(() => {
      const message = this.returned();
      if (!message || !this.contains(conversation.loaded.value(), message)) return;
      this.returned.set(undefined);
      if (hasSameContent(message, this.input())) this.setInput();
    });
  }

  send(): void {
    if (!this.maySend()) return;
    const input = this.input();
    const returned = this.returned();
    const countBefore =
      this.countOwn(this.conversation.loaded.value(), input) +
      this.unconfirmed().filter((message) => hasSameContent(message, input)).length;
    this.returned.set(undefined);
    this.setInput();
    this.submit(returned && hasSameContent(returned, input) ? returned : { ...input, countBefore });
  }

  sendAgain(message: Outgoing): void {
    if (this.sending()) return;
    this.unsent.remove(message);
    this.submit(message);
  }

  private submit(message: Outgoing): void {
    const { key, loaded } = this.conversation;
    const others = this.unconfirmed();
    const outgoing = { ...message, failed: false };
    this.outgoing.set([...others, outgoing]);

    const findArrived = this.conversation.loadNewest().pipe(
      filter((newest) => this.contains(newest, message)),
      catchError(() => EMPTY),
    );
    const request = this.conversation.sendReply(message);
    const sent = concat(message.failed ? findArrived : EMPTY, request).pipe(
      catchError((error: unknown) => {
        const failure = defer(() => {
          this.outgoing.set(others);
          this.unsent.add(key, { ...message, failed: true });
          return throwError(() => error);
        });
        return error instanceof Outdated ? failure : concat(findArrived, failure);
      }),
      first(),
    );
    // If the user has left the conversation, the toast must say what has failed.
    const toast = () => (this.destroyRef.destroyed ? 'messages.not_sent' : undefined);
    this.submission.send(sent, { toast, isEmptied: true }).subscribe(() => {
      this.outgoing.set([...others, { ...outgoing, conversationWhenSent: loaded.value() }]);
      loaded.reload();
    });
  }

  private input() {
    return { text: this.text(), attachments: this.attachments() };
  }

  private setInput(
    { text, attachments }: Omit<Outgoing, 'countBefore'> = { text: '', attachments: [] },
  ) {
    this.text.set(text);
    this.attachments.set(attachments);
  }

  private countOwn(conversation: ChatConversation | undefined, content: MessageContent): number {
    const own = conversation?.messages?.filter((message) => this.conversation.isOwn(message)) ?? [];
    return countSameContent(own, content);
  }

  private contains(conversation: ChatConversation | undefined, message: Outgoing): boolean {
    return this.countOwn(conversation, message) > message.countBefore;
  }
}
