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
  /** The data from the server: an object, or its JSON text. */
  data?: unknown;
}

/** Not imported from its package, because the package's browser code needs a library that the app doesn't have. */
const messaging = registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging');

/** Receives the push notifications that the school's server sends to the phone. */
@Service()
export class Push {
  private readonly history = inject(TapHistory);
  private readonly tokens = new Subject<string>();
  private tokenChanges?: Subscription;

  /** The server sends pushes to this token. Emits after `register`, and each time the token changes. */
  readonly token: Observable<string> = this.tokens;
  /** Pushes that arrive while the app is open. The phone doesn't show them by itself. */
  readonly received: Observable<PushMessage>;
  /** Pushes that the user taps, also if the tap starts the app. */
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
      // Browsers get no pushes. For tests, call this function in the console.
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
    const emitToken = ({ token }: GetTokenResult) => this.tokens.next(token);
    // If Apple has not registered an iPhone yet, `getToken` fails. This event brings the token later.
    this.tokenChanges ??= pluginEvents<GetTokenResult>((emit) =>
      messaging.addListener('tokenReceived', emit),
    ).subscribe(emitToken);
    emitToken(await messaging.getToken());
  }
}

declare global {
  interface Window {
    /** `deliverPush({ title: 'News', body: 'Sports day', data: { target: 'show_news', … } }, true)` */
    deliverPush?: (message: PushMessage, tapped?: boolean) => void;
  }
}
