import { Service, signal } from '@angular/core';
import { isIos, isPhone } from './platform';

/** The keyboard on the screen. While it is open, the phone makes the app smaller by its height. */
@Service()
export class Keyboard {
  private readonly shown = signal(false);
  /** True from when the keyboard starts to open until it is closed. Use it to hide a footer. */
  readonly visible = this.shown.asReadonly();

  constructor() {
    if (isPhone()) void this.watch();
    else
      // A browser only reports that the visible part of the page is smaller.
      visualViewport?.addEventListener('resize', () =>
        this.shown.set(innerHeight - visualViewport!.height > 150),
      );
  }

  /** iOS scrolls the whole page to show a field. A page that does this itself must turn it off. */
  async setScroll(on: boolean): Promise<void> {
    if (!isIos()) return;
    const { Keyboard } = await import('@capacitor/keyboard');
    await Keyboard.setScroll({ isDisabled: !on });
  }

  private async watch(): Promise<void> {
    const { Keyboard } = await import('@capacitor/keyboard');
    await Keyboard.addListener('keyboardWillShow', () => this.shown.set(true));
    await Keyboard.addListener('keyboardDidHide', () => this.shown.set(false));
  }
}
