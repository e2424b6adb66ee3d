import { Service } from '@angular/core';
import { filter, map, Observable, Subject } from 'rxjs';

/** Every topic in use; features add theirs here. */
export type Topic =
  /** The tab bar has opened. */
  | 'login:success'
  /** Whoever publishes it wants the user signed out. */
  | 'user:logout'
  /** Another account or school is in use: tabs and side menu begin anew. */
  | 'home_reload'
  /** The school's name or pictures may be others now. */
  | 'school:load'
  /** What the side menu shows of the user may be out of date. */
  | 'load:menu'
  /** Whether the school lets the user choose his notifications. */
  | 'menu:notification_settings'
  /** Something has happened that home may show: it loads anew where it is on the screen. */
  | 'home:outdated'
  | 'event:no_network'
  /** A message for the user has come, with the push that told so: for the inbox, the open chat, the tab bar. */
  | 'message:received'
  | 'chat:received'
  | 'newmessage:received'
  /** Messages have come into the open chat; their number comes along. */
  | 'chat:seen'
  /** The user has answered in a conversation: it stands on top of the list now. */
  | 'message:sent'
  /** The user has seen his messages: the tab bar counts from 0 again. */
  | 'message:read'
  /** The user has deleted a conversation; its id comes along. */
  | 'message:deleted'
  /** The bus on the track page has moved, with the push that told so. */
  | 'tracking_details:received'
  /** An application for leave was approved or denied; it comes along as it stands now. */
  | 'leave:decided'
  /** The page with the marks of a batch was left: they may have changed. */
  | 'markentry'
  /** A post at the learning service may have changed; its id comes along. */
  | 'newdata'
  /** The learner has deleted a post there; its id comes along. */
  | 'post:deleted'
  /** A thread of comments has changed. If one was deleted, its id comes along. */
  | 'replyChange';

/** How screens tell each other what happened without knowing each other. */
@Service()
export class TopicBus {
  private readonly messages = new Subject<{ topic: Topic; payload: unknown }>();

  publish(topic: Topic, payload?: unknown): void {
    this.messages.next({ topic, payload });
  }

  /** End the subscription with the page (`takeUntilDestroyed`): others may listen to the same topic. */
  on<Payload = unknown>(topic: Topic): Observable<Payload> {
    return this.messages.pipe(
      filter((message) => message.topic === topic),
      map((message) => message.payload as Payload),
    );
  }
}
