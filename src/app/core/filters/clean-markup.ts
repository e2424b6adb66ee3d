import DOMPurify, { Config } from 'dompurify';
import { parseUrl } from './parse-url';
import { videoAddress } from './video-address';

/** Which frames may stay in the HTML: all, none, or only videos from the build's video host. */
export type Frames = boolean | 'videos';

let allowedFrames: Frames = false;

/** With these attributes, a button in the HTML could cover the whole app with its own content. */
const POPOVERS = ['popover', 'popovertarget', 'popovertargetaction'];

/** On an iPhone, an address without a scheme, such as "//films.example/1", would lead into the app itself. */
const withScheme = (address: string) => address.replace(/^\s*\/\//, 'https://');

/** Creates an instance of DOMPurify with fixed rules. This is faster than passing the rules with each text. */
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
      allowedFrames === 'videos' ? (videoAddress(address) ?? null) : withScheme(address),
    );
    // A frame from the app's own origin could leave its sandbox.
    if (!allowedFrames || !url || !/^https?:$/.test(url.protocol) || url.origin === location.origin)
      return element.remove();
    // Write the parsed address back: a page with https would read "https:/tabs" as a page of the app.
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

const textPurifier = createPurifier({
  ADD_TAGS: ['iframe'],
  FORBID_TAGS: ['style', 'form'],
  FORBID_ATTR: ['id', 'name', ...POPOVERS],
});
const pagePurifier = createPurifier({
  // Allows formulas and drawings too.
  USE_PROFILES: { html: true, mathMl: true, svg: true, svgFilters: true },
  ADD_TAGS: ['iframe', 'link'],
  FORBID_TAGS: ['form'],
  // `pageFrom` doesn't complete the addresses in "srcset". The images also have a "src".
  FORBID_ATTR: ['srcset', ...POPOVERS],
  // Keeps ids and names. In a shadow root, they can't hide properties of the app's document.
  SANITIZE_DOM: false,
  // Keeps the styles in the head.
  WHOLE_DOCUMENT: true,
  RETURN_DOM: true,
});

/**
 * Removes everything from a server's HTML that could run code or affect the rest of the page. Formatting,
 * tables, images and links stay, and with `frames` also frames from other sites. Pages don't call this:
 * `<server-markup [markup]="news.content" />` does.
 */
export function cleanMarkup(markup: string | null | undefined, frames: Frames = false): string {
  allowedFrames = frames;
  return textPurifier.sanitize(markup ?? '');
}

/** Parses HTML and completes its relative addresses. `address` is the one from which the HTML comes. */
function pageFrom(markup: string, address: string): Document {
  const page = new DOMParser().parseFromString(markup, 'text/html');
  for (const name of ['href', 'src', 'poster', 'xlink:href'])
    for (const element of page.querySelectorAll(`[${name.replace(':', '\\:')}]`)) {
      const url = parseUrl(element.getAttribute(name), address);
      if (url) element.setAttribute(name, url.href);
    }
  return page;
}

/** The same HTML with complete addresses. */
export const withAddresses = (markup: string, address: string): string =>
  pageFrom(markup, address).body.innerHTML;

/**
 * Like `cleanMarkup`, for a whole page from `address`. The page keeps its styles. Put it into a shadow root,
 * where they don't affect the app.
 */
export function cleanPage(markup: string, address: string, frames: Frames = false): Node {
  const page = pageFrom(markup, address);
  // In a shadow root, ":root" matches no element.
  for (const style of page.querySelectorAll('style'))
    style.textContent = style.textContent.replace(/:root\b/g, ':is(:root, html)');
  if (!page.documentElement.dir) page.body.dir ||= 'auto';
  allowedFrames = frames;
  return pagePurifier.sanitize(page.documentElement) as unknown as Node;
}
