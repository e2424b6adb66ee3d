/**
 * Fills values into a text of the dictionary: `{name}`, `{role, select, teacher {…} other {…}}`,
 * `{n, plural, =0 {none} one {# file} other {# files}}`. A library for this format can do more than our texts
 * need, and would add a tenth to the code that the app loads at the start.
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
  // Shows nothing for a missing value, not "null".
  const value: unknown = values[name] ?? '';
  // These marks isolate the value. Without them, "5 MB" becomes "MB 5" in Arabic text.
  if (!kind)
    return language === 'ar' && typeof value === 'string' ? `\u2068${value}\u2069` : String(value);

  const forms = formsIn(choices);
  if (kind === 'select') return fillIn(forms[String(value)] ?? forms.other, values, language);
  const count = Number(value);
  const form = forms[`=${count}`] ?? forms[new Intl.PluralRules(language).select(count)];
  return fillIn(form ?? forms.other, values, language, countText(count, language));
}

/** `Intl.NumberFormat` is slow at its first use. Small numbers, like those on home, don't need it. */
const countText = (count: number, language: string) =>
  Number.isInteger(count) && count < 1000
    ? String(count)
    : new Intl.NumberFormat(language).format(count);

/** Turns `one {# file} other {# files}` into `{ one: '# file', other: '# files' }`. */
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
