/** Messages stay: they may tell why the page changes. */
const OPENED_BY_PAGES =
  'ion-modal, ion-popover, ion-action-sheet, ion-alert.question, ion-alert.select-alert';

/** Closes what the page has opened above itself, without an answer. It happens by itself when another page opens. */
export async function closeOverlays(): Promise<void> {
  const overlays = document.querySelectorAll<HTMLIonModalElement>(OPENED_BY_PAGES);
  await Promise.all(
    [...overlays].map(async (overlay) => {
      const { canDismiss } = overlay;
      // A modal that asks first, or stays until it is answered, belongs to the page all the same.
      overlay.canDismiss = true;
      await overlay.dismiss();
      overlay.canDismiss = canDismiss;
    }),
  );
}
