import { inject } from '@angular/core';
import { catchError, concat, defer, EMPTY, filter, first, map, Observable } from 'rxjs';
import { assertData, listOf } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { Id } from '../../core/models/model';
import { MessageService, NewMessage, SelectedRecipients } from '../message.service';
import { ThreadMessages } from '../models';

type Recipients = Id | Partial<Record<'departments' | 'batches', SelectedRecipients>>;
type Answer = { message_thread?: object };

/**
 * Sends a new message or a broadcast, and never the same one twice: where only the answer got lost, a
 * second try finds it in the list. In doubt, it goes out.
 */
export class SendOnce {
  private readonly service = inject(MessageService);
  private lastTry?: string;

  private readonly newest = defer(() =>
    this.isBroadcast ? this.service.loadGroupThreads(1) : this.service.loadThreads(1),
  ).pipe(
    map(listOf('message_threads')),
    map((threads) => threads.map((thread) => new ThreadMessages(thread))),
  );
  /** What the list held before: people like to use a subject again. */
  private readonly before = load({
    stream: () => this.newest.pipe(map((threads) => new Set(threads.map(({ id }) => String(id))))),
    forbidden: 'stay',
    toast: null,
  });

  constructor(
    private readonly isBroadcast: boolean,
    private readonly totalRecipients: number,
  ) {}

  send(to: Recipients, message: NewMessage): Observable<Answer> {
    const attachments = message.attachments.map(({ id }) => id);
    const thisTry = JSON.stringify([to, { ...message, attachments }]);
    const isSecondTry = this.lastTry === thisTry;
    this.lastTry = thisTry;
    const request = this.service.sendMessage(to, message).pipe(map(assertData()));
    return concat(isSecondTry ? this.findArrived(to, message) : EMPTY, request).pipe(first());
  }

  private findArrived(to: Recipients, message: NewMessage): Observable<Answer> {
    const before = this.before.value();
    if (!before) return EMPTY;
    return this.newest.pipe(
      map((threads) => ({
        message_thread: threads.find(
          (thread) =>
            !before.has(String(thread.id)) &&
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
    return Number(thread.recipientCount) === this.totalRecipients;
  }
}
