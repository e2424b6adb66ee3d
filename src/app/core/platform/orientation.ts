import { Service } from '@angular/core';
import { isPhone } from './platform';

/** Keeps the app upright when the user turns the phone. */
@Service()
export class Orientation {
  /** Does nothing in a browser. */
  async lockPortrait(): Promise<void> {
    if (!isPhone()) return;
    const { ScreenOrientation } = await import('@capacitor/screen-orientation');
    await ScreenOrientation.lock({ orientation: 'portrait' });
  }
}
