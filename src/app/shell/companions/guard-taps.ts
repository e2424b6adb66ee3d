import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';
import { holdTaps, releaseTaps, wasHeld } from '../../core/feedback/one-tap';

const DIALOGS = ['Modal', 'Popover', 'ActionSheet', 'Alert'];

/** Elements on which quick taps in the same place all count. */
const QUICK_TAPS =
  'input:not([type=checkbox], [type=radio]), textarea, [contenteditable], video, audio, [quick-taps]';

/** Ignores impatient taps, which would hit what the first tap has opened, closed or changed. */
export function guardTaps(router: Router): void {
  ignoreTapsWhileOpening(router);
  ignoreSecondTaps();
}

/** Tells `one-tap` when a page or a dialog starts to open, and when it is open. */
function ignoreTapsWhileOpening(router: Router): void {
  let isEntering = false;
  router.events.subscribe((event) => {
    if (event instanceof NavigationStart) {
      isEntering = false;
      holdTaps();
    } else if (event instanceof NavigationCancel || event instanceof NavigationError) releaseTaps();
    // An address may lead to the page that is already open: then no page enters.
    else if (event instanceof NavigationEnd) setTimeout(() => isEntering || releaseTaps(), 300);
  });
  // These events don't bubble, so the document listens in the capture phase.
  document.addEventListener('ionViewWillEnter', () => (isEntering = true), true);
  document.addEventListener('ionViewDidEnter', releaseTaps, true);
  for (const dialog of DIALOGS) {
    document.addEventListener(`ion${dialog}WillPresent`, holdTaps);
    document.addEventListener(`ion${dialog}DidPresent`, releaseTaps);
  }
}

/** A second tap in the same place does nothing, except on elements that match `QUICK_TAPS`. */
function ignoreSecondTaps(): void {
  let last: MouseEvent | undefined;
  document.addEventListener('beforeinput', () => (last = undefined), true);
  document.addEventListener(
    'click',
    (tap) => {
      // A key press or a script can click too.
      const isTap = tap.detail > 0;
      if (wasHeld(tap) || (isTap && last && isSecondTap(tap, last))) {
        tap.preventDefault();
        tap.stopImmediatePropagation();
      }
      if (isTap) last = tap;
    },
    true,
  );
}

function isSecondTap(tap: MouseEvent, last: MouseEvent): boolean {
  const delay = tap.timeStamp - last.timeStamp;
  const distance = Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY);
  // One tap on the label of a checkbox makes two clicks at nearly the same time.
  const isQuick = delay >= 40 && delay < 350;
  return isQuick && distance < 20 && !(tap.target as Element).closest(QUICK_TAPS);
}
