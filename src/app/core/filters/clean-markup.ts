import DOMPurify, { Config } from 'dompurify';
import { parseUrl } from './parse-url';
import { videoAddress } from './video-address';

/** Which frames are let in: all, none, or the videos of the build's own host. */
export type Frames = boolean | 'videos';

let letsIn: Frames = false;

/** One tap on a foreign button would lay a page of its own over the whole app. */
const POPOVERS = ['popover', 'popovertarget', 'popovertargetaction'];

/** "//films.example/1" would mean the app itself on an iPhone, whose pages have no web address. */
const withScheme = (address: string) => address.replace(/^\s*\/\//, 'https://');

/** An instance of its own for each kind of markup: rules that come with each text are worked out anew for each. */
function createPurifier(rules: Config) {
  const purifier = DOMPurify(window);
  purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
    if (/^(href|src)$/.test(attribute.attrName))
      attribute.attrValue = withScheme(attribute.attrValue);
  });
  purifier.addHook('uponSanitizeElement', (element) => {
    if (element instanceof HTMLLinkElement && element.rel !== 'stylesheet') return element.remove();
    if (!(element instanceof HTMLIFrameElement)) return;
    const address = element.getAttribute('src') ?? '';
    const url = parseUrl(
      letsIn === 'videos' ? (videoAddress(address) ?? null) : withScheme(address),
    );
    // A frame from our own origin could reach out of its sandbox.
    if (!letsIn || !url || !/^https?:$/.test(url.protocol) || url.origin === location.origin)
      return element.remove();
    // As it was read here: on a page of its own scheme, "https:/tabs" is no other host.
    element.setAttribute('src', url.href);
    element.setAttribute('sandbox', 'allow-scripts allow-same-origin');
  });
  purifier.setConfig({
    USE_PROFILES: { html: true },
    ADD_ATTR: ['target-data', 'sandbox', 'allowfullscreen'],
    ...rules,
  });
  return purifier;
}

const texts = createPurifier({
  ADD_TAGS: ['iframe'],
  FORBID_TAGS: ['style', 'form'],
  FORBID_ATTR: ['id', 'name', ...POPOVERS],
});
const pages = createPurifier({
  // Formulas and drawings, too.
  USE_PROFILES: { html: true, mathMl: true, svg: true, svgFilters: true },
  ADD_TAGS: ['iframe', 'link'],
  FORBID_TAGS: ['form'],
  // Its addresses are not made whole, and each picture has a plain one too.
  FORBID_ATTR: ['srcset', ...POPOVERS],
  // In a shadow root, no name can take the place of the page's own.
  SANITIZE_DOM: false,
  // Or the styles in its head are lost.
  WHOLE_DOCUMENT: true,
  RETURN_DOM: true,
});

/**
 * Markup from a server without what could run or reach beyond its place on the page: formatting,
 * tables, images and links stay, with `frames` also frames of other sites.
 */
export function cleanMarkup(markup: string | null | undefined, frames: Frames = false): string {
  letsIn = frames;
  return texts.sanitize(markup ?? '');
}

/** Reads markup whose addresses are relative to one of its server's. */
function pageFrom(markup: string, address: string): Document {
  const page = new DOMParser().parseFromString(markup, 'text/html');
  for (const name of ['href', 'src', 'poster', 'xlink:href'])
    for (const element of page.querySelectorAll(`[${name.replace(':', '\\:')}]`)) {
      const url = parseUrl(element.getAttribute(name), address);
      if (url) element.setAttribute(name, url.href);
    }
  return page;
}

/** The same markup with whole addresses. */
export const withAddresses = (markup: string, address: string): string =>
  pageFrom(markup, address).body.innerHTML;

/**
 * A whole page of another server, cleaned likewise, with its own styles: it belongs into a shadow root,
 * which they don't leave. Addresses in it are relative to its own.
 */
export function cleanPage(markup: string, address: string, frames: Frames = false): Node {
  const page = pageFrom(markup, address);
  // In a shadow root, nothing is the root.
  for (const style of page.querySelectorAll('style'))
    style.textContent = style.textContent.replace(/:root\b/g, ':is(:root, html)');
  if (!page.documentElement.dir) page.body.dir ||= 'auto';
  letsIn = frames;
  return pages.sanitize(page.documentElement) as unknown as Node;
}
