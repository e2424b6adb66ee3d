import { computed, DestroyRef, effect, inject, Service, signal, untracked } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, Observable, tap, throwError } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { allUploaded } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { Outdated } from '../../core/http/reply';
import { Loaded } from '../../core/loading/load';
import { Submission } from '../../core/loading/submission';
import { ChatConversation, countAlike, isSame, Written } from './conversation';

export interface Outgoing extends Written {
  attachments: readonly AttachmentFile[];
  /** How many messages with the same content the conversation held before. */
  before: number;
  /** The last try failed. The server may have the message all the same. */
  failed?: boolean;
  /** Set once the message is sent: the conversation that the page showed then. */
  standing?: ChatConversation;
}

/** Messages that could not be sent. They outlive the page of their conversation. */
@Service()
export class UnsentMessages {
  private readonly messages = signal<readonly { place: string; message: Outgoing }[]>([]);

  /** The oldest first. */
  of(place: string): Outgoing[] {
    return this.messages()
      .filter((one) => one.place === place)
      .map(({ message }) => message);
  }

  keep(place: string, message: Outgoing): void {
    this.messages.update((all) => [...all, { place, message }]);
  }

  remove(message: Outgoing): void {
    this.messages.update((all) => all.filter((one) => one.message !== message));
  }
}

interface Conversation {
  /** Identifies the conversation, also among those of other accounts. */
  place: string;
  shown: Loaded<ChatConversation>;
  /** Loads the conversation as it is now. */
  ask(): Observable<ChatConversation>;
  reply(message: Outgoing): Observable<unknown>;
  isOwn(message: { senderId: string | number }): boolean;
}

/**
 * What the user writes into a conversation, until the conversation holds it.
 *
 * Sending empties the box at once, so that the user can type the next message or leave. A message that
 * fails returns to the box. If the user has typed something else there, the message stays below the
 * conversation with a button to try again. If only the answer got lost, the conversation holds the
 * message, and it isn't sent twice.
 */
export class Writing {
  private readonly bus = inject(TopicBus);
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
  /** Messages in flight, and sent ones until the conversation holds them or is reloaded. */
  private readonly underWay = computed(() => {
    const shown = this.conversation.shown.value();
    return this.outgoing().filter(
      (one) => (!one.standing || one.standing === shown) && !this.holds(shown, one),
    );
  });
  /** What the page shows below the conversation. */
  readonly pending = computed(() => {
    const { place, shown } = this.conversation;
    const failed = this.unsent.of(place).filter((one) => !this.holds(shown.value(), one));
    return [...failed, ...this.underWay()];
  });
  /** The failed message that is back in the box. */
  private readonly returned = signal<Outgoing | undefined>(undefined);

  constructor(private readonly conversation: Conversation) {
    effect(() => {
      const [message] = this.unsent.of(conversation.place);
      // Not as soon as the user has emptied the box: a key that is still held would delete the message.
      if (!message || !untracked(this.isEmpty)) return;
      this.unsent.remove(message);
      this.write(message);
      this.returned.set(message);
    });
    effect(() => {
      const message = this.returned();
      if (!message || !this.holds(conversation.shown.value(), message)) return;
      this.returned.set(undefined);
      if (isSame(message, this.written())) this.write();
    });
  }

  send(): void {
    if (!this.maySend()) return;
    const written = this.written();
    const returned = this.returned();
    const before =
      this.countOwn(this.conversation.shown.value(), written) +
      this.underWay().filter((one) => isSame(one, written)).length;
    this.returned.set(undefined);
    this.write();
    this.submit(returned && isSame(returned, written) ? returned : { ...written, before });
  }

  sendAgain(message: Outgoing): void {
    if (this.sending()) return;
    this.unsent.remove(message);
    this.submit(message);
  }

  private submit(message: Outgoing): void {
    const { place, shown } = this.conversation;
    const others = this.underWay();
    const outgoing = { ...message, failed: false };
    this.outgoing.set([...others, outgoing]);

    const arrival = this.conversation.ask().pipe(
      filter((newest) => this.holds(newest, message)),
      catchError(() => EMPTY),
    );
    const request = this.conversation.reply(message);
    const sent = concat(message.failed ? arrival : EMPTY, request).pipe(
      catchError((error: unknown) => {
        const failure = defer(() => {
          this.outgoing.set(others);
          this.unsent.keep(place, { ...message, failed: true });
          return throwError(() => error);
        });
        return error instanceof Outdated ? failure : concat(arrival, failure);
      }),
      first(),
      // The list of conversations shows it, also if the user has gone back there meanwhile.
      tap(() => this.bus.publish('message:sent')),
    );
    // A user who has left the conversation needs to know what has failed.
    const toast = () => (this.destroyRef.destroyed ? 'messages.not_sent' : undefined);
    this.submission.send(sent, { toast }).subscribe(() => {
      this.outgoing.set([...others, { ...outgoing, standing: shown.value() }]);
      shown.reload();
    });
  }

  private written() {
    return { text: this.text(), attachments: this.attachments() };
  }

  private write({ text, attachments }: Omit<Outgoing, 'before'> = { text: '', attachments: [] }) {
    this.text.set(text);
    this.attachments.set(attachments);
  }

  private countOwn(conversation: ChatConversation | undefined, written: Written): number {
    const own = conversation?.messages?.filter((one) => this.conversation.isOwn(one)) ?? [];
    return countAlike(own, written);
  }

  private holds(conversation: ChatConversation | undefined, message: Outgoing): boolean {
    return this.countOwn(conversation, message) > message.before;
  }
}
