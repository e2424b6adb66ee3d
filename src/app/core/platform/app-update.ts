import { inject, Service } from '@angular/core';
import { CapacitorHttp } from '@capacitor/core';
import { AppSettings } from '../settings/app-settings';
import { Outside } from './outside';
import { isPhone } from './platform';

/** Without a country, Apple searches the store of the US, which may not have the app. */
const country = AppSettings.STORE_COUNTRY;

/** Finds and installs new versions of the app from the app store. */
@Service()
export class AppUpdate {
  private readonly outside = inject(Outside);

  /** Returns the new version, if there is one. On Android, its name is unknown. */
  async available(): Promise<{ version?: string } | undefined> {
    if (!isPhone()) return undefined;
    const { AppUpdate, AppUpdateAvailability } = await import('@capawesome/capacitor-app-update');
    const info = await AppUpdate.getAppUpdateInfo({ country });
    return info.updateAvailability === AppUpdateAvailability.UPDATE_AVAILABLE
      ? { version: info.availableVersionName }
      : undefined;
  }

  /** For Android: updates the app without leaving it. Returns true after the update. */
  async install(): Promise<boolean> {
    const { AppUpdate, AppUpdateResultCode } = await import('@capawesome/capacitor-app-update');
    // The plug-in forgets the update when the user closes the store's dialog, so search for it again.
    await AppUpdate.getAppUpdateInfo();
    const { code } = await AppUpdate.performImmediateUpdate();
    // The store can't update the app here, for example because the phone has too little storage. Its page
    // tells the user what to do.
    if (code !== AppUpdateResultCode.OK && code !== AppUpdateResultCode.CANCELED)
      await AppUpdate.openAppStore();
    return code === AppUpdateResultCode.OK;
  }

  /** For iOS: opens the page of the app in the store. The store knows its address by the bundle id. */
  async openStore(): Promise<void> {
    const { App } = await import('@capacitor/app');
    const { id } = await App.getInfo();
    const reply = await CapacitorHttp.get({
      url: 'https://itunes.apple.com/lookup',
      params: { bundleId: id, ...(country && { country }) },
      responseType: 'json',
    });
    const { results } = reply.data as { results: { trackViewUrl: string }[] };
    await this.outside.openInBrowser(results[0].trackViewUrl);
  }
}
