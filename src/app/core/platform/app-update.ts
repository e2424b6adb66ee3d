import { Service } from '@angular/core';
import { isPhone } from './platform';

/** What the app store offers. */
@Service()
export class AppUpdate {
  /** The newer version, if there is one; Android's store does not tell its name. */
  async available(): Promise<{ version?: string } | undefined> {
    if (!isPhone()) return undefined;
    const { AppUpdate, AppUpdateAvailability } = await import('@capawesome/capacitor-app-update');
    const info = await AppUpdate.getAppUpdateInfo();
    return info.updateAvailability === AppUpdateAvailability.UPDATE_AVAILABLE
      ? { version: info.availableVersionName }
      : undefined;
  }

  /** Android: the store updates the app at once. True when it has. */
  async install(): Promise<boolean> {
    const { AppUpdate, AppUpdateResultCode } = await import('@capawesome/capacitor-app-update');
    return (await AppUpdate.performImmediateUpdate()).code === AppUpdateResultCode.OK;
  }

  /** iOS: the app's page in the store. */
  async openStore(): Promise<void> {
    const { AppUpdate } = await import('@capawesome/capacitor-app-update');
    await AppUpdate.openAppStore();
  }
}
