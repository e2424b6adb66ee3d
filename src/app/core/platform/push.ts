import { inject, Service } from '@angular/core';
import { type PermissionState, registerPlugin } from '@capacitor/core';
import type {
  FirebaseMessagingPlugin,
  GetTokenResult,
  NotificationActionPerformedEvent,
  NotificationReceivedEvent,
} from '@capacitor-firebase/messaging';
import { filter, map, Observable, Subject, Subscription } from 'rxjs';
import { isPhone } from './platform';
import { pluginEvents } from './plugin-events';
import { TapHistory } from './tap-history';

export interface PushMessage {
  title?: string;
  body?: string;
  /** What the server sent along: a record, or its JSON text. */
  data?: unknown;
}

/** Not imported from its package, whose code for browsers needs a library that the app doesn't have. */
const messaging = registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging');

/** Messages that the school's server sends to the phone. */
@Service()
export class Push {
  private readonly history = inject(TapHistory);
  private readonly tokens = new Subject<string>();
  private renewals?: Subscription;

  /** The address under which the server reaches this phone. Emits after `register`, and when the address changes. */
  readonly token: Observable<string> = this.tokens;
  /** Arrived while the app was in use: the phone shows nothing by itself. */
  readonly received: Observable<PushMessage>;
  /** Tapped by the user, also when the tap started the app. */
  readonly tapped: Observable<PushMessage>;

  constructor() {
    if (isPhone()) {
      this.received = pluginEvents<NotificationReceivedEvent>((emit) =>
        messaging.addListener('notificationReceived', emit),
      ).pipe(map(({ notification }) => notification));
      this.tapped = pluginEvents<NotificationActionPerformedEvent>((emit) =>
        messaging.addListener('notificationActionPerformed', emit),
      ).pipe(
        map(({ notification }) => notification),
        filter(({ id }) => this.history.isNew(id)),
      );
    } else {
      const received = new Subject<PushMessage>();
      const tapped = new Subject<PushMessage>();
      this.received = received;
      this.tapped = tapped;
      // A browser gets no pushes: deliver one by hand in its console.
      window.deliverPush = (message, isTapped) => (isTapped ? tapped : received).next(message);
    }
  }

  async permission(): Promise<PermissionState> {
    if (!isPhone()) return 'granted';
    return (await messaging.checkPermissions()).receive;
  }

  async requestPermission(): Promise<PermissionState> {
    if (!isPhone()) return 'granted';
    return (await messaging.requestPermissions()).receive;
  }

  async register(): Promise<void> {
    if (!isPhone()) return;
    const tell = ({ token }: GetTokenResult) => this.tokens.next(token);
    // `getToken` fails on an iPhone that Apple has not registered yet. This event follows then.
    this.renewals ??= pluginEvents<GetTokenResult>((emit) =>
      messaging.addListener('tokenReceived', emit),
    ).subscribe(tell);
    tell(await messaging.getToken());
  }
}

declare global {
  interface Window {
    /** `deliverPush({ title: 'News', body: 'Sports day', data: { target: 'show_news', … } }, true)` */
    deliverPush?: (message: PushMessage, tapped?: boolean) => void;
  }
}
