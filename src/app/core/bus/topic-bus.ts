import { Service } from '@angular/core';
import { filter, map, Observable, Subject } from 'rxjs';

/** Every topic in use; features add theirs here. */
export type Topic =
  | 'user:created'
  | 'swap:enable'
  | 'login:success'
  | 'user:refresh'
  | 'user:logout'
  | 'school:load'
  | 'load:menu'
  | 'menu:notification_settings'
  | 'home_reload'
  | 'langChange'
  | 'event:no_network'
  | 'message:received'
  | 'chat:received'
  | 'newmessage:received'
  | 'message:read'
  | 'tracking_details:received'
  | 'replyChange'
  | 'events_reload';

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
