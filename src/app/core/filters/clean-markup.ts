import DOMPurify from 'dompurify';

// An instance of its own: its rule for frames is nobody else's.
const purifier = DOMPurify(window);

purifier.addHook('uponSanitizeElement', (element) => {
  if (!(element instanceof HTMLIFrameElement)) return;
  // A frame from our own origin could reach out of its sandbox.
  const { src } = element;
  if (!/^https?:/.test(src) || src.startsWith(`${location.origin}/`)) return element.remove();
  element.setAttribute('src', src);
  element.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-popups');
});

/**
 * Markup from a server without what could run or reach beyond its place on the page: formatting,
 * tables, images, links and frames of other sites stay.
 */
export const cleanMarkup = (markup: string | null | undefined): string =>
  purifier.sanitize(markup ?? '', {
    USE_PROFILES: { html: true },
    ADD_TAGS: ['iframe'],
    ADD_ATTR: ['target-data', 'sandbox', 'allowfullscreen'],
    FORBID_TAGS: ['style', 'form'],
    FORBID_ATTR: ['id', 'name'],
  });
