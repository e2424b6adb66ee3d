import { inject } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, map, Observable, tap } from 'rxjs';
import { assertData, listOf } from '../../core/http/reply';
import { Id, sameId } from '../../core/models/model';
import { MessageService, NewMessage, SelectedRecipients } from '../message.service';
import { ThreadMessages } from '../models';

type Recipients = Id | Partial<Record<'departments' | 'batches', SelectedRecipients>>;
type SendReply = { message_thread?: object };

/** `ids` is missing until the list has loaded, and if the request fails. */
interface OlderThreads {
  ids?: ReadonlySet<string>;
}

/**
 * Sends a new message or a broadcast, but not twice. If a message has arrived and only the server's reply was
 * lost, the second attempt finds the message in the list and doesn't send it again. If it is uncertain whether
 * the message has arrived, the second attempt sends it.
 */
export class SendOnce {
  private readonly service = inject(MessageService);
  private readonly newest = defer(() =>
    this.isBroadcast ? this.service.loadGroupThreads(1) : this.service.loadThreads(1),
  ).pipe(
    map(listOf('message_threads')),
    map((threads) => threads.map((thread) => new ThreadMessages(thread))),
  );
  /** The threads before the message. The search ignores them, because people often reuse a subject. */
  private older: OlderThreads;
  private lastAttempt?: { content: string; older: OlderThreads };

  constructor(private readonly isBroadcast: boolean) {
    this.older = this.loadOlder();
  }

  send(to: Recipients, message: NewMessage): Observable<SendReply> {
    const attachments = message.attachments.map(({ id }) => id);
    const content = JSON.stringify([to, { ...message, attachments }]);
    const isSecondAttempt = this.lastAttempt?.content === content;
    if (!isSecondAttempt) this.lastAttempt = { content, older: this.older };
    const { older } = this.lastAttempt!;
    const request = this.service.sendMessage(to, message).pipe(
      map(assertData()),
      // This message may have arrived. If the user now sends a changed one, this one counts as an older thread.
      tap({ error: () => (this.older = this.loadOlder()) }),
    );
    return concat(isSecondAttempt ? this.findArrived(older, to, message) : EMPTY, request).pipe(
      first(),
    );
  }

  private findArrived(
    { ids }: OlderThreads,
    to: Recipients,
    message: NewMessage,
  ): Observable<SendReply> {
    if (!ids) return EMPTY;
    return this.newest.pipe(
      map((threads) => ({
        message_thread: threads.find(
          (thread) =>
            !ids.has(String(thread.id)) &&
            thread.subject?.trim() === message.subject.trim() &&
            this.hasRecipients(thread, to, message),
        ),
      })),
      filter(({ message_thread }) => !!message_thread),
      catchError(() => EMPTY),
    );
  }

  private hasRecipients(
    thread: ThreadMessages,
    to: Recipients,
    { messageTo }: NewMessage,
  ): boolean {
    if (typeof to !== 'object') return sameId(thread.replyTo?.recipientId, to);
    // A guardian of two students is selected twice, but gets only one message. So the numbers can differ.
    if (messageTo === 'both' || messageTo === 'parent') return true;
    return Number(thread.recipientCount) === this.service.getSelectedRecipientsCount();
  }

  private loadOlder(): OlderThreads {
    const older: OlderThreads = {};
    this.newest.subscribe({
      next: (threads) => (older.ids = new Set(threads.map(({ id }) => String(id)))),
      error: () => undefined,
    });
    return older;
  }
}
