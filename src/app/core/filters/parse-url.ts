/** The address that a text holds, or nothing. (`URL.parse` is too young for the phones in use.) */
export function parseUrl(text: string | null, base?: string): URL | undefined {
  try {
    return new URL(text ?? '', base);
  } catch {
    return undefined;
  }
}
