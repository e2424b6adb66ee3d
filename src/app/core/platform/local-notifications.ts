import { Service } from '@angular/core';
import type { PermissionState } from '@capacitor/core';
import type { LocalNotificationSchema } from '@capacitor/local-notifications';
import { filter, map, Observable } from 'rxjs';
import { isPhone } from './platform';
import { pluginEvents } from './plugin-events';
import type { PushMessage } from './push';

const plugin = () => import('@capacitor/local-notifications');

/** All pushes share one; other numbers are downloads. */
const PUSH = 1;

/** Notifications that the app itself puts on the phone. */
@Service()
export class LocalNotifications {
  private readonly taps = pluginEvents<LocalNotificationSchema>(async (emit) =>
    (await plugin()).LocalNotifications.addListener(
      'localNotificationActionPerformed',
      ({ notification }) => emit(notification),
    ),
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

  /** Takes the place of the one shown before. */
  async show({ title, body, data }: PushMessage): Promise<void> {
    // Phones are asked when the app starts; a browser shows pushes only to who tries them out.
    if (!isPhone()) await this.requestPermission();
    const { LocalNotifications } = await plugin();
    await LocalNotifications.schedule({
      // A push may name neither, or null.
      notifications: [{ id: PUSH, title: title ?? '', body: body ?? '', extra: data }],
    });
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
    await LocalNotifications.schedule({
      notifications: [{ id, title, body, extra: data, channelId }],
    });
  }
}
