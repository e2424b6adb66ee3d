import { Service } from '@angular/core';
import { isAndroid, isPhone } from './platform';

/** The app as the phone sees it. */
@Service()
export class AppInfo {
  /** Version and build number as the store shows them; none in a browser. */
  async version(): Promise<{ version: string; build: string } | undefined> {
    if (!isPhone()) return undefined;
    const { App } = await import('@capacitor/app');
    return App.getInfo();
  }

  /** Runs when the phone's back button is pressed and no open overlay or menu took it. */
  async onBackButton(act: () => void): Promise<void> {
    document.addEventListener('ionBackButton', (event) =>
      (event as BackButtonEvent).detail.register(1, act),
    );
    if (!isAndroid()) return;
    const { App } = await import('@capacitor/app');
    // The phone leaves the app by itself unless somebody listens.
    await App.addListener('backButton', () => undefined);
  }

  /** Closes the app; a page in a browser stays. */
  async exit(): Promise<void> {
    if (!isPhone()) return;
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }
}

/** The first with the highest priority acts; open overlays and menus come before pages. */
export type BackButtonEvent = CustomEvent<{ register(priority: number, act: () => void): void }>;
