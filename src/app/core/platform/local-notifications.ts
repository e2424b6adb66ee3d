import { inject, Service } from '@angular/core';
import type { PermissionState } from '@capacitor/core';
import type { LocalNotificationSchema } from '@capacitor/local-notifications';
import { filter, map, Observable, shareReplay } from 'rxjs';
import { isPhone } from './platform';
import { pluginEvents } from './plugin-events';
import type { PushMessage } from './push';
import { TapHistory } from './tap-history';

const plugin = () => import('@capacitor/local-notifications');

/** All pushes share one; other numbers are downloads. */
const PUSH = 1;

/** Android hands over all of a tapped notification, also what only the app knows of. */
interface StampedNotification extends LocalNotificationSchema {
  /** Tells notifications apart that have the same `id`. */
  stamp?: string;
}

/** Notifications that the app itself puts on the phone. */
@Service()
export class LocalNotifications {
  private readonly history = inject(TapHistory);
  // The phone tells only the first listener of the tap that has started the app. So there is one
  // listener, which keeps the tap until both the pushes and the downloads have asked for it.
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
    filter(({ id }) => id === PUSH),
    map(({ title, body, extra }) => ({ title, body, data: extra as unknown })),
  );
  /** What came with a tapped notification of a download. */
  readonly downloadTapped: Observable<unknown> = this.taps.pipe(
    filter(({ id }) => id !== PUSH),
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
    // Phones are asked when the app starts; a browser shows pushes only to who tries them out.
    if (!isPhone()) await this.requestPermission();
    // A push may name neither, or null.
    await this.schedule({ id: PUSH, title: title ?? '', body: body ?? '', extra: data });
  }

  /** Tells how a download goes, without a sound. One with the same `id` takes the place of the former. */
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
    // The plug-in would ask for the permission again.
    if ((await this.permission()) !== 'granted') return;
    const stamped: StampedNotification = {
      ...notification,
      stamp: `${notification.id}-${Date.now()}`,
      // Otherwise Android leads the user to its settings for alarms.
      isExactNotification: false,
    };
    await (await plugin()).LocalNotifications.schedule({ notifications: [stamped] });
  }
}
