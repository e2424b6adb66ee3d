import type { HTMLIonOverlayElement } from '@ionic/core/components';
import { BackButtonEvent } from '../../core/platform/app-info';

const DIALOGS = 'ion-modal, ion-popover, ion-action-sheet, ion-alert';

/** The phone's back button ends the full screen of a film or closes the topmost dialog, and nothing below. */
export function guardDialogs(): void {
  // The UI kit itself looks only at the overlay that opened last, which may be a toast or a loader.
  document.addEventListener('ionBackButton', (event) => {
    const { detail } = event as BackButtonEvent;
    if (document.fullscreenElement)
      return detail.register(101, () => void document.exitFullscreen());
    const dialog = [...document.querySelectorAll<HTMLIonOverlayElement>(DIALOGS)]
      .filter(
        ({ overlayIndex, classList }) => overlayIndex && !classList.contains('overlay-hidden'),
      )
      .at(-1);
    // Only an alert may insist on an answer.
    const mayClose = dialog?.backdropDismiss || !dialog?.matches('ion-alert');
    if (dialog)
      detail.register(101, () => {
        if (mayClose) void dialog.dismiss(undefined, 'backdrop');
      });
  });
}
