import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';
import { holdTaps, holdTapsForAMoment, releaseTaps, wasHeld } from '../../core/feedback/one-tap';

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
    document.addEventListener(`ion${dialog}WillDismiss`, holdTapsForAMoment);
  }
  // The side menu.
  document.addEventListener('ionWillOpen', holdTaps);
  document.addEventListener('ionDidOpen', releaseTaps);
  document.addEventListener('ionWillClose', holdTapsForAMoment);
  document.addEventListener('ionDidClose', releaseTaps);
  document.addEventListener(
    'click',
    (tap) => {
      if (wasHeld(tap)) tap.stopImmediatePropagation();
      // Unfolded into words by one tap, a round button would fold them up at the second.
      else if ((tap.target as Element).closest('ion-fab:has(ion-fab-list)')) holdTapsForAMoment();
    },
    true,
  );
}
