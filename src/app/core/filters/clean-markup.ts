import DOMPurify from 'dompurify';
import { parseUrl } from './parse-url';

// An instance of its own: its rules are nobody else's.
const purifier = DOMPurify(window);
let letsFramesIn = false;

/** "//films.example/1" would mean the app itself on an iPhone, whose pages have no web address. */
const withScheme = (address: string) => address.replace(/^\s*\/\//, 'https://');

purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
  if (/^(href|src)$/.test(attribute.attrName))
    attribute.attrValue = withScheme(attribute.attrValue);
});

purifier.addHook('uponSanitizeElement', (element) => {
  if (!(element instanceof HTMLIFrameElement)) return;
  const url = parseUrl(withScheme(element.getAttribute('src') ?? ''));
  // A frame from our own origin could reach out of its sandbox.
  if (!letsFramesIn || !url || !/^https?:$/.test(url.protocol) || url.origin === location.origin)
    return element.remove();
  // As it was read here: on a page of its own scheme, "https:/tabs" is no other host.
  element.setAttribute('src', url.href);
  element.setAttribute('sandbox', 'allow-scripts allow-same-origin');
});

// Once: rules that come with each text are worked out anew for each.
purifier.setConfig({
  USE_PROFILES: { html: true },
  ADD_TAGS: ['iframe'],
  ADD_ATTR: ['target-data', 'sandbox', 'allowfullscreen'],
  FORBID_TAGS: ['style', 'form'],
  FORBID_ATTR: ['id', 'name'],
});

/**
 * Markup from a server without what could run or reach beyond its place on the page: formatting,
 * tables, images and links stay, with `frames` also frames of other sites.
 */
export function cleanMarkup(markup: string | null | undefined, frames = false): string {
  letsFramesIn = frames;
  return purifier.sanitize(markup ?? '');
}
