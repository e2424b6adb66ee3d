/**
 * Fills in what changes in a text: `{name}`, `{n, plural, =0 {none} one {# file} other {# files}}`,
 * `{role, select, teacher {…} other {…}}`. Libraries read more of this format than our texts use,
 * and weigh a tenth of all that the app loads to start.
 */
export function fillIn(
  text: string,
  values: Record<string, unknown>,
  language: string,
  count = '#',
): string {
  let filled = '';
  for (let at = 0; at < text.length; at++) {
    if (text[at] === '{') {
      const end = closingBrace(text, at);
      filled += valueOf(text.slice(at + 1, end), values, language);
      at = end;
    } else filled += text[at] === '#' ? count : text[at];
  }
  return filled;
}

function valueOf(placeholder: string, values: Record<string, unknown>, language: string): string {
  const [, name, kind, choices] = /^\s*(\w+)\s*(?:,\s*(\w+)\s*,(.*))?$/s.exec(placeholder)!;
  if (!(name in values)) console.error(`A text lacks its "${name}".`);
  // No screen says "null".
  const value: unknown = values[name] ?? '';
  // Else "5 MB" reads "MB 5" from right to left.
  if (!kind)
    return language === 'ar' && typeof value === 'string' ? `\u2068${value}\u2069` : String(value);

  const forms = formsIn(choices);
  if (kind === 'select') return fillIn(forms[String(value)] ?? forms.other, values, language);
  const count = Number(value);
  const form = forms[`=${count}`] ?? forms[new Intl.PluralRules(language).select(count)];
  return fillIn(form ?? forms.other, values, language, countText(count, language));
}

/** The browser takes long to get ready for writing numbers, and home has small ones alone. */
const countText = (count: number, language: string) =>
  Number.isInteger(count) && count < 1000
    ? String(count)
    : new Intl.NumberFormat(language).format(count);

/** `one {# file} other {# files}` by its names. */
function formsIn(choices: string): Record<string, string> {
  const forms: Record<string, string> = {};
  for (let at = 0, open; (open = choices.indexOf('{', at)) >= 0;) {
    const end = closingBrace(choices, open);
    forms[choices.slice(at, open).trim()] = choices.slice(open + 1, end);
    at = end + 1;
  }
  return forms;
}

function closingBrace(text: string, open: number): number {
  let depth = 0;
  for (let at = open; at < text.length; at++) {
    if (text[at] === '{') depth++;
    else if (text[at] === '}' && !--depth) return at;
  }
  throw new Error(`A brace is never closed: ${text}`);
}
