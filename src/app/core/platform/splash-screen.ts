import { Service } from '@angular/core';
import { isPhone } from './platform';

/** The phone's own picture, which covers the app until its code runs. */
@Service()
export class SplashScreen {
  async hide(): Promise<void> {
    if (!isPhone()) return;
    const plugin = await import('@capacitor/splash-screen');
    await plugin.SplashScreen.hide();
  }
}
