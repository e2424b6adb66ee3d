import { Service } from '@angular/core';
import { isAndroid } from './platform';

/** The size of texts that the user has chosen for the whole phone. */
@Service()
export class TextSize {
  /**
   * Android enlarges each text by itself, and the boxes around it don't know. Here `rem` grows
   * instead, as on an iPhone, and with it all that is measured in it.
   */
  async follow(): Promise<void> {
    if (!isAndroid()) return;
    const { TextZoom } = await import('@capacitor/text-zoom');
    const { value } = await TextZoom.getPreferred();
    document.documentElement.style.fontSize = `${value * 100}%`;
    await TextZoom.set({ value: 1 });
  }
}
