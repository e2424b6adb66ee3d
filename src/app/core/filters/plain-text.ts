/** What a reader sees of markup, where only plain text can stand: no tags, no "&amp;", its lines kept. */
export function plainText(markup: string | null | undefined): string {
  const withLines = (markup ?? '').replace(/<br\b|<\/(?:p|div|li|h\d|tr)\b/gi, '\n$&');
  // Parsed apart from the page, where nothing in it runs or loads.
  const { body } = new DOMParser().parseFromString(withLines, 'text/html');
  body.querySelectorAll('script, style').forEach((element) => element.remove());
  return body.textContent.trim();
}
