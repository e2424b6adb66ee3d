/** Focuses the heading of each page that opens. Otherwise, a screen reader doesn't announce the new page. */
export function focusHeadings(): void {
  const focusHeading = ({ target }: Event) => {
    const page = target as HTMLElement;
    const focused = document.activeElement!;
    // A quick user may already be typing on the page after this one.
    const isOnLaterPage = page.compareDocumentPosition(focused) & Node.DOCUMENT_POSITION_FOLLOWING;
    if (page.contains(focused) || (isOnLaterPage && focused.matches('input, textarea'))) return;
    const heading = page.querySelector<HTMLElement>('h1, [aria-level="1"]');
    heading?.setAttribute('tabindex', '-1');
    heading?.focus({ preventScroll: true });
  };
  // This event doesn't bubble, so the document listens in the capture phase.
  document.addEventListener('ionViewDidEnter', focusHeading, true);
}
