import { inject, Service } from '@angular/core';
import { CapacitorHttp } from '@capacitor/core';
import { AppSettings } from '../settings/app-settings';
import { Outside } from './outside';
import { isPhone } from './platform';

/** Without a country, Apple looks in the store of the US, where the app may not be. */
const country = AppSettings.STORE_COUNTRY;

/** What the app store offers. */
@Service()
export class AppUpdate {
  private readonly outside = inject(Outside);

  /** The newer version, if there is one; Android's store does not tell its name. */
  async available(): Promise<{ version?: string } | undefined> {
    if (!isPhone()) return undefined;
    const { AppUpdate, AppUpdateAvailability } = await import('@capawesome/capacitor-app-update');
    const info = await AppUpdate.getAppUpdateInfo({ country });
    return info.updateAvailability === AppUpdateAvailability.UPDATE_AVAILABLE
      ? { version: info.availableVersionName }
      : undefined;
  }

  /** Android: the store updates the app at once. True when it has. */
  async install(): Promise<boolean> {
    const { AppUpdate, AppUpdateResultCode } = await import('@capawesome/capacitor-app-update');
    // The plug-in forgets the update as soon as the user closes the store's sheet.
    await AppUpdate.getAppUpdateInfo();
    return (await AppUpdate.performImmediateUpdate()).code === AppUpdateResultCode.OK;
  }

  /** iOS: the app's page in the store, whose address the store knows by the app's name. */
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
