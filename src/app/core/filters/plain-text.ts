/**
 * Converts HTML to plain text, for places that can't show HTML: `plainText('<b>Ben</b> &amp; Ada')` is
 * "Ben & Ada". Keeps the lines.
 */
export function plainText(markup: string | null | undefined): string {
  const withLines = (markup ?? '').replace(/<br\b|<\/(?:p|div|li|h\d|tr)\b/gi, '\n$&');
  // Parse the HTML outside the page, so that its scripts don't run and its images don't load.
  const { body } = new DOMParser().parseFromString(withLines, 'text/html');
  body.querySelectorAll('script, style').forEach((element) => element.remove());
  return body.textContent.trim();
}
