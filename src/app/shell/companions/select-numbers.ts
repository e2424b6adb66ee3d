/** Selects the number in a field that gets the focus. Otherwise, "15" typed into a field with "0" becomes "015". */
export function selectNumbers(): void {
  document.addEventListener('focusin', ({ target }) => {
    if ((target as HTMLElement).matches('input[inputmode=decimal]'))
      (target as HTMLInputElement).select();
  });
}
