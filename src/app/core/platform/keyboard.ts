import { Service, signal } from '@angular/core';
import { isIos, isPhone } from './platform';

/** The keyboard on the screen. While it is open, the phone makes the web view smaller by its height. */
@Service()
export class Keyboard {
  private readonly shown = signal(false);
  /** True from the moment it rises until it is fully down: footers step aside. */
  readonly visible = this.shown.asReadonly();

  constructor() {
    if (isPhone()) void this.watch();
    else
      // Browsers only tell that less of the page can be seen.
      visualViewport?.addEventListener('resize', () =>
        this.shown.set(innerHeight - visualViewport!.height > 150),
      );
  }

  /** iOS moves the whole page to bring a field into view; a page that makes room itself turns it off. */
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
