import { Service } from '@angular/core';
import { isAndroid } from './platform';

/** The text size that the user has chosen in the phone's settings. */
@Service()
export class TextSize {
  /**
   * By default, Android enlarges only the texts, not the elements around them. This enlarges `rem` instead,
   * as on an iPhone. So everything that is measured in `rem` grows.
   */
  async follow(): Promise<void> {
    if (!isAndroid()) return;
    const { TextZoom } = await import('@capacitor/text-zoom');
    const { value } = await TextZoom.getPreferred();
    document.documentElement.style.fontSize = `${value * 100}%`;
    await TextZoom.set({ value: 1 });
  }
}
