import { inject } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, map, Observable, tap } from 'rxjs';
import { assertData, listOf } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { MessageService, NewMessage, SelectedRecipients } from '../message.service';
import { ThreadMessages } from '../models';

type Recipients = Id | Partial<Record<'departments' | 'batches', SelectedRecipients>>;
type Answer = { message_thread?: object };

/** The ids are missing until the list is loaded, and if it can't be. */
interface OlderThreads {
  ids?: ReadonlySet<string>;
}

/**
 * Sends a new message or a broadcast, and never the same one twice: if only the answer got lost, a
 * second try finds the message in the list of threads. In doubt, the message goes out.
 */
export class SendOnce {
  private readonly service = inject(MessageService);
  private readonly newest = defer(() =>
    this.isBroadcast ? this.service.loadGroupThreads(1) : this.service.loadThreads(1),
  ).pipe(
    map(listOf('message_threads')),
    map((threads) => threads.map((thread) => new ThreadMessages(thread))),
  );
  /** Threads from before the next message: people like to use a subject again. */
  private older: OlderThreads;
  private lastTry?: { content: string; older: OlderThreads };

  constructor(private readonly isBroadcast: boolean) {
    this.older = this.loadOlder();
  }

  send(to: Recipients, message: NewMessage): Observable<Answer> {
    const attachments = message.attachments.map(({ id }) => id);
    const content = JSON.stringify([to, { ...message, attachments }]);
    const isSecondTry = this.lastTry?.content === content;
    if (!isSecondTry) this.lastTry = { content, older: this.older };
    const { older } = this.lastTry!;
    const request = this.service.sendMessage(to, message).pipe(
      map(assertData()),
      // The message may have arrived: if the user changes it now, the changed one is another message.
      tap({ error: () => (this.older = this.loadOlder()) }),
    );
    return concat(isSecondTry ? this.findArrived(older, to, message) : EMPTY, request).pipe(
      first(),
    );
  }

  private findArrived(
    { ids }: OlderThreads,
    to: Recipients,
    message: NewMessage,
  ): Observable<Answer> {
    if (!ids) return EMPTY;
    return this.newest.pipe(
      map((threads) => ({
        message_thread: threads.find(
          (thread) =>
            !ids.has(String(thread.id)) &&
            thread.subject?.trim() === message.subject.trim() &&
            this.isFor(thread, to, message),
        ),
      })),
      filter(({ message_thread }) => !!message_thread),
      catchError(() => EMPTY),
    );
  }

  private isFor(thread: ThreadMessages, to: Recipients, { messageTo }: NewMessage): boolean {
    if (typeof to !== 'object') return String(thread.replyTo?.recipientId) === String(to);
    // A parent of two is selected twice, and gets it once: there, the number tells nothing.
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
