import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';
import { holdTaps, releaseTaps, wasHeld } from '../../core/feedback/one-tap';

const DIALOGS = ['Modal', 'Popover', 'ActionSheet', 'Alert'];

/** Tells `one-tap` of each page and dialog that comes in. */
export function guardTaps(router: Router): void {
  let isEntering = false;
  router.events.subscribe((event) => {
    if (event instanceof NavigationStart) {
      isEntering = false;
      holdTaps();
    } else if (event instanceof NavigationCancel || event instanceof NavigationError) releaseTaps();
    // Some addresses lead to the page that stands there.
    else if (event instanceof NavigationEnd) setTimeout(() => isEntering || releaseTaps(), 300);
  });
  // Caught on their way down, as these events do not rise.
  document.addEventListener('ionViewWillEnter', () => (isEntering = true), true);
  document.addEventListener('ionViewDidEnter', releaseTaps, true);
  for (const dialog of DIALOGS) {
    document.addEventListener(`ion${dialog}WillPresent`, holdTaps);
    document.addEventListener(`ion${dialog}DidPresent`, releaseTaps);
  }
  guardFromSecondTaps();
}

/** What one tap has closed or unfolded, a second one in its place would miss, and hit what stands there now. */
function guardFromSecondTaps(): void {
  let last: MouseEvent | undefined;
  let hasChanged = false;
  const noteChange = () => (hasChanged = true);
  for (const dialog of DIALOGS) document.addEventListener(`ion${dialog}WillDismiss`, noteChange);
  // The side menu.
  document.addEventListener('ionWillOpen', noteChange);
  document.addEventListener(
    'click',
    (tap) => {
      const isSecond =
        hasChanged &&
        last &&
        tap.detail > 0 &&
        tap.timeStamp - last.timeStamp < 350 &&
        Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) < 20;
      if (isSecond || wasHeld(tap)) {
        tap.preventDefault();
        return tap.stopImmediatePropagation();
      }
      last = tap;
      // A round button folds up again at the second.
      hasChanged = !!(tap.target as Element).closest('ion-fab:has(ion-fab-list)');
    },
    true,
  );
}
