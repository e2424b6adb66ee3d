const LINE = 'input:not([type=checkbox], [type=radio], [type=file], [type=search])';
const FIELDS = `${LINE}, textarea, ion-select, date-field button, [contenteditable=true]`;

/** The Enter key leads from line to line of a form, and sends it from the last one alone. */
export function leadByEnterKey(): void {
  document.addEventListener('keydown', (event) => {
    const line = event.target as HTMLElement;
    if (event.key !== 'Enter' || event.isComposing || !line.matches(LINE)) return;
    // Where the key says what it does, it does that: "search".
    if (!/^(next)?$/.test(line.enterKeyHint)) return;
    // Not each form is one: its fields may come from the server.
    const form = line.closest('form, ion-content');
    const fields = [...(form?.querySelectorAll<HTMLElement>(FIELDS) ?? [])];
    const next = fields.slice(fields.indexOf(line) + 1).find(isOpen);
    if (!next) return;
    event.preventDefault();
    // Of an `ion-select`, only the button inside takes the focus.
    (next.shadowRoot?.querySelector('button') ?? next).focus();
  });
}

const isOpen = (field: HTMLElement) =>
  field.checkVisibility() && !field.matches(':disabled, .select-disabled');
