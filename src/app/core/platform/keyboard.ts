import { Service, signal } from '@angular/core';
import { isIos, isPhone } from './platform';

/** The keyboard on the screen. */
@Service()
export class Keyboard {
  private readonly shown = signal(false);
  /** True from the moment it rises until it is fully down: footers step aside. */
  readonly visible = this.shown.asReadonly();
  private readonly covered = signal(0);
  /** How many pixels it covers of a page that is not made smaller for it, as on iPhones; else 0. */
  readonly height = this.covered.asReadonly();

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
    await Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => {
      this.shown.set(true);
      if (isIos()) this.covered.set(keyboardHeight);
    });
    await Keyboard.addListener('keyboardWillHide', () => this.covered.set(0));
    await Keyboard.addListener('keyboardDidHide', () => this.shown.set(false));
  }
}
