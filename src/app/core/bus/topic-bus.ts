import { Service } from '@angular/core';
import { filter, map, Observable, Subject } from 'rxjs';

/** All topics. Features add theirs here. */
export type Topic =
  /** The tabs have opened: after a sign-in, or at the start of the app. */
  | 'login:success'
  /** A request to sign the user out. */
  | 'user:logout'
  /** The user has changed to another account or school. The tabs and the side menu reload. */
  | 'home_reload'
  /** The school's name or pictures may have changed. */
  | 'school:load'
  /** The account's data may have changed. The side menu reloads it. */
  | 'load:menu'
  /** Home has loaded. The payload tells whether the user may choose their notifications. */
  | 'menu:notification_settings'
  /** The data on home may have changed. Home reloads if it is visible. */
  | 'home:outdated'
  /** The server has accepted the user's input after they have left the page. The open page may be stale. */
  | 'reply:late'
  /** The phone has lost its connection. */
  | 'event:no_network'
  /**
   * The push about a new message has arrived, or the user has tapped it. There is one topic each for the
   * lists, the open chat and the counter in the tab bar. The payload is the push.
   */
  | 'message:received'
  | 'chat:received'
  | 'newmessage:received'
  /** The open chat has loaded new messages. The payload is their number. */
  | 'chat:seen'
  /** The user has seen their list of messages. The counter in the tab bar starts at 0 again. */
  | 'message:read'
  /** The user has deleted a conversation. The payload is its id. */
  | 'message:deleted'
  /** A push about the moving school bus has arrived. The payload is the push. */
  | 'tracking_details:received'
  /** An application for leave was approved or denied. The payload is its new state. */
  | 'leave:decided'
  /** The employee has withdrawn their application for leave. The payload is the application. */
  | 'leave:withdrawn'
  /** A student has sent or edited their answer to an assignment. The payload is the id of the assignment. */
  | 'assignment:answered'
  /** The user has left the list of an exam's marks. The marks may have changed. */
  | 'markentry'
  /** A post in the learning service may have changed. The payload is its id. */
  | 'newdata'
  /** The user has deleted a post in the learning service. The payload is its id. */
  | 'post:deleted'
  /** Comments or replies have changed. If one was deleted, the payload is its id. */
  | 'replyChange';

/**
 * Tells other pages what has happened, without knowing them. After a change, `bus.publish('replyChange')`.
 * In the page that must react, `bus.on('replyChange').pipe(takeUntilDestroyed()).subscribe(() => …)`.
 */
@Service()
export class TopicBus {
  private readonly messages = new Subject<{ topic: Topic; payload: unknown }>();

  publish(topic: Topic, payload?: unknown): void {
    this.messages.next({ topic, payload });
  }

  /** Emits the payload each time the topic is published. Never completes, so use `takeUntilDestroyed`. */
  on<Payload = unknown>(topic: Topic): Observable<Payload> {
    return this.messages.pipe(
      filter((message) => message.topic === topic),
      map((message) => message.payload as Payload),
    );
  }
}
