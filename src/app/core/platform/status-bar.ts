import { Service } from '@angular/core';
import { isPhone } from './platform';

/** The strip at the top of the phone with the clock and the signal. */
@Service()
export class StatusBar {
  /** Sets the background colour. The signs on it are white, so the colour must be dark. */
  async setColour(colour: string): Promise<void> {
    document.documentElement.style.setProperty('--status-bar-colour', colour);
    if (!isPhone()) return;
    const { SystemBars, SystemBarsStyle, SystemBarType } = await import('@capacitor/core');
    await SystemBars.setStyle({ style: SystemBarsStyle.Dark, bar: SystemBarType.StatusBar });
  }
}
