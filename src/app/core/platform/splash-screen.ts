import { Service } from '@angular/core';
import { isPhone } from './platform';

/** The picture that the phone shows until the app has started. */
@Service()
export class SplashScreen {
  async hide(): Promise<void> {
    if (!isPhone()) return;
    const plugin = await import('@capacitor/splash-screen');
    await plugin.SplashScreen.hide();
  }
}
