import { inject, Service } from '@angular/core';
import { AppInfo } from '../platform/app-info';

/** What the school's server wants to know of a phone to word its pushes for it. */
@Service()
export class DeviceInformation {
  private readonly app = inject(AppInfo);

  private reading?: Promise<object>;

  /** Read once, when it is first asked for; what the phone does not tell is left out. */
  read(): Promise<object> {
    return (this.reading ??= this.ask());
  }

  private async ask(): Promise<object> {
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
