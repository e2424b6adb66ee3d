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

interface Attempt {
  content: string;
  /** The threads before the message. The search ignores them, because people often reuse a subject. */
  older: OlderThreads;
}

/**
 * Sends a new message or a broadcast, but not twice. If a message has arrived and only the server's reply was
 * lost, the next attempt finds the message in the list and doesn't send it again, even if the user has tried to
 * send a changed message meanwhile. If it is uncertain whether the message has arrived, it is sent again.
 */
export class SendOnce {
  private readonly service = inject(MessageService);
  private readonly newest = defer(() =>
    this.isBroadcast ? this.service.loadGroupThreads(1) : this.service.loadThreads(1),
  ).pipe(
    map(listOf('message_threads')),
    map((threads) => threads.map((thread) => new ThreadMessages(thread))),
  );
  private older: OlderThreads;
  /** Oldest first. Repeated attempts with the same content count as one. */
  private attempts: readonly Attempt[] = [];

  constructor(private readonly isBroadcast: boolean) {
    this.older = this.loadOlder();
  }

  send(to: Recipients, message: NewMessage): Observable<SendReply> {
    const attachments = message.attachments.map(({ id }) => id);
    const content = JSON.stringify([to, { ...message, attachments }]);
    const { attempts } = this;
    if (attempts.at(-1)?.content !== content)
      this.attempts = [...attempts, { content, older: this.older }];
    const request = this.service.sendMessage(to, message).pipe(
      map(assertData()),
      // This message may have arrived. If the user now sends a changed one, this one counts as an older thread.
      tap({ error: () => (this.older = this.loadOlder()) }),
    );
    const findArrived = this.newest.pipe(
      map((threads) => ({
        message_thread: threads.find(
          (thread) =>
            isFrom(attempts, content, thread) &&
            thread.subject?.trim() === message.subject.trim() &&
            this.hasRecipients(thread, to, message),
        ),
      })),
      filter(({ message_thread }) => !!message_thread),
      catchError(() => EMPTY),
    );
    const wasTried = attempts.some((attempt) => attempt.content === content);
    return concat(wasTried ? findArrived : EMPTY, request).pipe(first());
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

/** Whether the thread has appeared after an attempt with this content, and before the next attempt. */
const isFrom = (attempts: readonly Attempt[], content: string, { id }: ThreadMessages): boolean =>
  attempts.some((attempt, index) => {
    const isNew = attempt.older.ids?.has(String(id)) === false;
    const next = attempts[index + 1];
    return attempt.content === content && isNew && (!next || next.older.ids?.has(String(id)));
  });
