import { Service } from '@angular/core';
import { isAndroid, isPhone } from './platform';

/** The installed app: its version, its back button and its exit. */
@Service()
export class AppInfo {
  /** The version and the build number in the app store. Undefined in a browser. */
  async version(): Promise<{ version: string; build: string } | undefined> {
    if (!isPhone()) return undefined;
    const { App } = await import('@capacitor/app');
    return App.getInfo();
  }

  /** Runs `act` when the user presses the phone's back button, unless this closes a dialog or a menu. */
  async onBackButton(act: () => void): Promise<void> {
    document.addEventListener('ionBackButton', (event) =>
      (event as BackButtonEvent).detail.register(1, act),
    );
    if (!isAndroid()) return;
    const { App } = await import('@capacitor/app');
    // Without a listener, the back button closes the app.
    await App.addListener('backButton', () => undefined);
  }

  /** Closes the app. Does nothing in a browser. */
  async exit(): Promise<void> {
    if (!isPhone()) return;
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }
}

/**
 * The UI kit's event for the back button. Only the function with the highest priority runs. Dialogs and menus
 * have a higher priority than pages.
 */
export type BackButtonEvent = CustomEvent<{ register(priority: number, act: () => void): void }>;
