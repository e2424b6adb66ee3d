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
  document.addEventListener('click', (tap) => wasHeld(tap) && tap.stopImmediatePropagation(), true);
}
