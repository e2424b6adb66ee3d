/** Parses an address. Returns undefined if it is invalid. (Older phones don't have `URL.parse`.) */
export function parseUrl(text: string | null, base?: string): URL | undefined {
  try {
    return new URL(text ?? '', base);
  } catch {
    return undefined;
  }
}
