import type { HTMLIonOverlayElement } from '@ionic/core/components';
import { BackButtonEvent } from '../../core/platform/app-info';

const DIALOGS = 'ion-modal, ion-popover, ion-action-sheet, ion-alert';

/** Whoever opens a dialog closes that one, when he means to, and nothing below it. */
export function guardDialogs(): void {
  // By itself, the UI kit asks only what opened last: below a toast or a loader, it overlooks the dialog.
  document.addEventListener('ionBackButton', (event) => {
    const dialog = [...document.querySelectorAll<HTMLIonOverlayElement>(DIALOGS)]
      .filter(
        ({ overlayIndex, classList }) => overlayIndex && !classList.contains('overlay-hidden'),
      )
      .at(-1);
    // Only an alert may insist on an answer.
    const mayClose = dialog?.backdropDismiss || !dialog?.matches('ion-alert');
    if (dialog)
      (event as BackButtonEvent).detail.register(101, () => {
        if (mayClose) void dialog.dismiss(undefined, 'backdrop');
      });
  });

  // The second tap of a double tap lands beside the dialog that the first one has opened.
  let lastTap = -Infinity;
  document.addEventListener(
    'click',
    (tap) => {
      const isSecond = tap.timeStamp - lastTap < 500;
      lastTap = tap.timeStamp;
      if (isSecond && (tap.composedPath()[0] as Element).matches('ion-backdrop'))
        tap.stopPropagation();
    },
    true,
  );
}
