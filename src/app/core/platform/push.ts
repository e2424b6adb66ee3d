import { Service } from '@angular/core';
import type { PermissionState } from '@capacitor/core';
import { catchError, EMPTY, from, map, NEVER, Observable, of, Subject, switchMap } from 'rxjs';
import { isIos, isPhone } from './platform';
import { pluginEvents } from './plugin-events';

export interface PushMessage {
  title?: string;
  body?: string;
  /** What the server sent along: a record, or its JSON text. */
  data: unknown;
}

const plugin = () => import('@capacitor/push-notifications');

/** iOS tells its own token, which means nothing to the messaging service that the server uses. */
const messagingToken = () =>
  from(import('@capacitor-community/fcm')).pipe(
    switchMap(({ FCM }) => FCM.getToken()),
    map(({ token }) => token),
    catchError((error: unknown) => {
      console.info('No address for pushes:', error);
      return EMPTY;
    }),
  );

/** Messages that the school's server sends to the phone. */
@Service()
export class Push {
  /** The address under which the server reaches this phone, told after `register`. */
  readonly token: Observable<string>;
  /** Arrived while the app was in use: the phone shows nothing by itself. */
  readonly received: Observable<PushMessage>;
  /** Tapped by the user, also when the tap started the app. */
  readonly tapped: Observable<PushMessage>;

  constructor() {
    if (isPhone()) {
      this.token = pluginEvents<string>(async (emit) =>
        (await plugin()).PushNotifications.addListener('registration', ({ value }) => emit(value)),
      ).pipe(switchMap((token) => (isIos() ? messagingToken() : of(token))));
      this.received = pluginEvents(async (emit) =>
        (await plugin()).PushNotifications.addListener('pushNotificationReceived', emit),
      );
      this.tapped = pluginEvents(async (emit) =>
        (await plugin()).PushNotifications.addListener('pushNotificationActionPerformed', (tap) =>
          emit(tap.notification),
        ),
      );
    } else {
      const received = new Subject<PushMessage>();
      const tapped = new Subject<PushMessage>();
      this.token = NEVER;
      this.received = received;
      this.tapped = tapped;
      // A browser gets no pushes: deliver one by hand in its console.
      window.deliverPush = (message, isTapped) => (isTapped ? tapped : received).next(message);
    }
  }

  async permission(): Promise<PermissionState> {
    if (!isPhone()) return 'granted';
    return (await (await plugin()).PushNotifications.checkPermissions()).receive;
  }

  async requestPermission(): Promise<PermissionState> {
    if (!isPhone()) return 'granted';
    return (await (await plugin()).PushNotifications.requestPermissions()).receive;
  }

  async register(): Promise<void> {
    if (isPhone()) await (await plugin()).PushNotifications.register();
  }
}

declare global {
  interface Window {
    /** `deliverPush({ title: 'News', body: 'Sports day', data: { target: 'show_news', … } }, true)` */
    deliverPush?: (message: PushMessage, tapped?: boolean) => void;
  }
}
