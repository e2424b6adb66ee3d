import { inject, Service } from '@angular/core';
import { AppInfo } from '../platform/app-info';

/** Details of the phone and the app. The school's server needs them to write pushes that this app can read. */
@Service()
export class DeviceInformation {
  private readonly app = inject(AppInfo);

  private details?: Promise<object>;

  /** Reads the details once. If the phone doesn't tell one of them, it is left out. */
  read(): Promise<object> {
    return (this.details ??= this.readPhone());
  }

  private async readPhone(): Promise<object> {
    const [app, osVersion] = await Promise.all([
      this.app.version().catch(() => undefined),
      import('@capacitor/device').then(
        async ({ Device }) => (await Device.getInfo()).osVersion,
        () => undefined,
      ),
    ]);
    return {
      app_version: app?.version,
      app_version_code: app?.build,
      app_push_notification_version: 3,
      api_version: 1,
      os_version: osVersion?.split('.')[0],
      os_version_full: osVersion,
      is_firebase_json_available: true,
    };
  }
}
