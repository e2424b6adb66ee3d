import { readFileSync, writeFileSync } from 'node:fs';

/** Changes a file of the project that Capacitor has generated. Leaves it untouched if its text stays the same. */
export function rewrite(path: string, change: (text: string) => string): void {
  try {
    const text = readFileSync(path, 'utf8');
    const changed = change(text);
    if (changed !== text) writeFileSync(path, changed);
  } catch (error) {
    const { message } = error as Error;
    throw new Error(`tools/native/ no longer fits Capacitor's template ${path}: ${message}`, {
      cause: error,
    });
  }
}

/** `text.replace()` that fails if nothing matches. */
export function replace(text: string, place: RegExp, replacement: string): string {
  if (!place.test(text)) throw new Error(`nothing matches ${place}.`);
  return text.replace(place, () => replacement);
}

const START = '// Written by tools/native/. Each sync replaces it.\n';
const END = '// End of tools/native/.\n';

/** Inserts a block of code at a place, and removes the block that an earlier sync has inserted. */
export function insertCode(text: string, place: RegExp, code: string): string {
  const older = new RegExp(`${START}.*?${END}`, 's');
  return replace(text.replace(older, ''), place, START + code + END);
}
