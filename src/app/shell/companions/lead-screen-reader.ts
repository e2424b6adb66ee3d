/** Else a screen reader says nothing of a new page, and goes on where the former one was. */
export function leadScreenReader(): void {
  const focusHeading = ({ target }: Event) => {
    const page = target as HTMLElement;
    const focused = document.activeElement!;
    // Who is quick types on the next page already.
    const isFurther = page.compareDocumentPosition(focused) & Node.DOCUMENT_POSITION_FOLLOWING;
    if (page.contains(focused) || (isFurther && focused.matches('input, textarea'))) return;
    const heading = page.querySelector<HTMLElement>('h1, [aria-level="1"]');
    heading?.setAttribute('tabindex', '-1');
    heading?.focus({ preventScroll: true });
  };
  // Caught on its way down, as this event does not rise.
  document.addEventListener('ionViewDidEnter', focusHeading, true);
}
