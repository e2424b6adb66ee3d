import { inject, Service } from '@angular/core';
import type { PermissionState } from '@capacitor/core';
import type { LocalNotificationSchema } from '@capacitor/local-notifications';
import { filter, map, Observable, shareReplay } from 'rxjs';
import { isPhone } from './platform';
import { pluginEvents } from './plugin-events';
import type { PushMessage } from './push';
import { TapHistory } from './tap-history';

const plugin = () => import('@capacitor/local-notifications');

/** The id of all pushes. Other ids belong to downloads. */
const PUSH_ID = 1;

/** After a tap, Android returns the whole notification, also fields that only our app knows. */
interface StampedNotification extends LocalNotificationSchema {
  /** Differs between notifications with the same `id`. */
  stamp?: string;
}

/** Shows notifications that the app itself creates. */
@Service()
export class LocalNotifications {
  private readonly history = inject(TapHistory);
  // If a tap has started the app, only the first listener gets the event. So pushes and downloads share one
  // listener, which repeats the last event for the second subscriber.
  private readonly taps = pluginEvents<StampedNotification>(async (emit) =>
    (await plugin()).LocalNotifications.addListener(
      'localNotificationActionPerformed',
      ({ notification }) => emit(notification),
    ),
  ).pipe(
    filter(({ stamp }) => this.history.isNew(stamp)),
    shareReplay(1),
  );
  readonly tapped: Observable<PushMessage> = this.taps.pipe(
    filter(({ id }) => id === PUSH_ID),
    map(({ title, body, extra }) => ({ title, body, data: extra as unknown })),
  );
  /** The data of a tapped notification about a download. */
  readonly downloadTapped: Observable<unknown> = this.taps.pipe(
    filter(({ id }) => id !== PUSH_ID),
    map(({ extra }) => extra as unknown),
  );

  async permission(): Promise<PermissionState> {
    return (await (await plugin()).LocalNotifications.checkPermissions()).display;
  }

  async requestPermission(): Promise<PermissionState> {
    return (await (await plugin()).LocalNotifications.requestPermissions()).display;
  }

  /** Replaces the push shown before. Shows nothing if the user has refused notifications. */
  async show({ title, body, data }: PushMessage): Promise<void> {
    // Phones ask for the permission when the app starts. Browsers ask here, because they only get test pushes.
    if (!isPhone()) await this.requestPermission();
    // The title and the body can be missing or null.
    await this.schedule({ id: PUSH_ID, title: title ?? '', body: body ?? '', extra: data });
  }

  /** Shows the state of a download, without a sound. Replaces the notification with the same `id`. */
  async showDownload(
    id: number,
    { title = '', body = '', data }: PushMessage,
    channelName: string,
  ): Promise<void> {
    const { LocalNotifications } = await plugin();
    const channelId = 'downloads';
    await LocalNotifications.createChannel({ id: channelId, name: channelName, importance: 2 });
    await this.schedule({ id, title, body, extra: data, channelId });
  }

  private async schedule(notification: LocalNotificationSchema): Promise<void> {
    // Otherwise the plug-in would ask the user for the permission again.
    if ((await this.permission()) !== 'granted') return;
    const stamped: StampedNotification = {
      ...notification,
      stamp: `${notification.id}-${Date.now()}`,
      // Otherwise Android opens its settings for alarms.
      isExactNotification: false,
    };
    await (await plugin()).LocalNotifications.schedule({ notifications: [stamped] });
  }
}
