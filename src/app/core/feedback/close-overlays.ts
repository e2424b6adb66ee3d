/** Plain messages are not in this list: they may explain why the page changes. */
const OPENED_BY_PAGES =
  'ion-modal, ion-popover, ion-action-sheet, ion-alert.question, ion-alert.select-alert';

/**
 * Closes the modals, sheets and questions above the page, as if the user had cancelled them. The app calls
 * `closeOverlays()` when another page opens, so pages don't need to.
 */
export async function closeOverlays(): Promise<void> {
  const overlays = document.querySelectorAll<HTMLIonModalElement>(OPENED_BY_PAGES);
  await Promise.all(
    [...overlays].map(async (overlay) => {
      const { canDismiss } = overlay;
      // Some modals ask before they close, or can't be dismissed by the user. Close these too.
      overlay.canDismiss = true;
      await overlay.dismiss();
      overlay.canDismiss = canDismiss;
    }),
  );
}
