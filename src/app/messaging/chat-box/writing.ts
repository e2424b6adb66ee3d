import { computed, DestroyRef, effect, inject, Service, signal } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, Observable, tap, throwError } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { allUploaded } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
import { Outdated } from '../../core/http/reply';
import { Loaded } from '../../core/loading/load';
import { Submission } from '../../core/loading/submission';
import { ChatConversation, countAlike, isSame, Written } from './conversation';

interface Outgoing extends Written {
  attachments: readonly AttachmentFile[];
  /** How many messages like it the conversation held before. */
  before: number;
  /** Once it has been sent: the conversation that stood then. */
  standing?: ChatConversation;
}

/** Messages that could not be sent, until their conversation is open and its box empty. */
@Service()
export class UnsentMessages {
  private readonly messages = signal<readonly { place: string; message: Outgoing }[]>([]);

  keep(place: string, message: Outgoing): void {
    this.messages.update((all) => [...all, { place, message }]);
  }

  take(place: string): Outgoing | undefined {
    const oldest = this.messages().find((one) => one.place === place);
    if (oldest) this.messages.update((all) => all.filter((one) => one !== oldest));
    return oldest?.message;
  }
}

interface Conversation {
  /** Tells it from all others, of other accounts too. */
  place: string;
  shown: Loaded<ChatConversation>;
  /** Asks for it as it is now. */
  ask(): Observable<ChatConversation>;
  isOwn(message: { senderId: string | number }): boolean;
}

/**
 * What the user writes into a conversation, until it stands there. Who sends a message may leave at
 * once: if it fails, it is back in the box when he opens the conversation again. Where only the answer
 * got lost, the conversation tells, and nobody sends it twice.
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
  readonly maySend = computed(() => !this.isEmpty() && allUploaded(this.attachments()));

  private readonly outgoing = signal<readonly Outgoing[]>([]);
  /** They stand at the end until the conversation holds them, or has come anew since they were sent. */
  readonly underWay = computed(() => {
    const shown = this.conversation.shown.value();
    return this.outgoing().filter(
      (one) => (!one.standing || one.standing === shown) && !this.holds(shown, one),
    );
  });
  /** What is back in the box. It may have arrived all the same. */
  private readonly returned = signal<Outgoing | undefined>(undefined);

  constructor(private readonly conversation: Conversation) {
    effect(() => {
      if (!this.isEmpty() || this.sending()) return;
      const message = this.unsent.take(conversation.place);
      if (!message) return;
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

  send(request: (message: Outgoing) => Observable<unknown>): void {
    const { place, shown } = this.conversation;
    const written = this.written();
    const others = this.underWay();
    const returned = this.returned();
    const isSecondTry = !!returned && isSame(returned, written);
    const before =
      this.countOwn(shown.value(), written) + others.filter((one) => isSame(one, written)).length;
    const message = isSecondTry ? returned : { ...written, before };
    this.outgoing.set([...others, message]);
    this.returned.set(undefined);
    this.write();

    const arrival = this.conversation.ask().pipe(
      filter((newest) => this.holds(newest, message)),
      catchError(() => EMPTY),
    );
    const sent = concat(isSecondTry ? arrival : EMPTY, request(message)).pipe(
      catchError((error: unknown) => {
        const failure = defer(() => {
          this.outgoing.set(others);
          this.unsent.keep(place, message);
          return throwError(() => error);
        });
        return error instanceof Outdated ? failure : concat(arrival, failure);
      }),
      first(),
      // The list of conversations shows it, also to who has gone back there meanwhile.
      tap(() => this.bus.publish('message:sent')),
    );
    // Who has left the conversation learns what it was that failed.
    const toast = () => (this.destroyRef.destroyed ? 'messages.not_sent' : undefined);
    this.submission.send(sent, { toast }).subscribe(() => {
      this.outgoing.set([...others, { ...message, standing: shown.value() }]);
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
