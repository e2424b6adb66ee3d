import { Service } from '@angular/core';
import type { PermissionState } from '@capacitor/core';
import { isPhone } from './platform';
import { pluginEvents } from './plugin-events';
import type { PushMessage } from './push';

const plugin = () => import('@capacitor/local-notifications');

/** Notifications that the app itself puts on the phone. */
@Service()
export class LocalNotifications {
  readonly tapped = pluginEvents<PushMessage>(async (emit) =>
    (await plugin()).LocalNotifications.addListener(
      'localNotificationActionPerformed',
      ({ notification: { title, body, extra } }) => emit({ title, body, data: extra as unknown }),
    ),
  );

  async permission(): Promise<PermissionState> {
    return (await (await plugin()).LocalNotifications.checkPermissions()).display;
  }

  async requestPermission(): Promise<PermissionState> {
    return (await (await plugin()).LocalNotifications.requestPermissions()).display;
  }

  /** Takes the place of the one shown before. */
  async show({ title = '', body = '', data }: PushMessage): Promise<void> {
    // Phones are asked when the app starts; a browser shows pushes only to who tries them out.
    if (!isPhone()) await this.requestPermission();
    const { LocalNotifications } = await plugin();
    await LocalNotifications.schedule({ notifications: [{ id: 1, title, body, extra: data }] });
  }
}
