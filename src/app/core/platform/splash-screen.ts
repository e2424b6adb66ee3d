import { Service } from '@angular/core';

/** The picture that covers the app until its first screen stands. */
@Service()
export class SplashScreen {
  async hide(): Promise<void> {
    const plugin = await import('@capacitor/splash-screen');
    await plugin.SplashScreen.hide();
  }
}
