import { DOMParser, XMLSerializer, type Element } from '@xmldom/xmldom';
import { rewrite } from './rewrite.ts';

/** `rewrite` for an XML file. */
export function rewriteXml(path: string, change: (root: Element) => void): void {
  rewrite(path, (text) => {
    const document = new DOMParser().parseFromString(text, 'text/xml');
    change(document.documentElement!);
    return new XMLSerializer().serializeToString(document);
  });
}

/** An element of the template: `find(resources, 'string', 'app_name')`. Fails if it isn't there. */
export function find(root: Element, tag: string, name?: string): Element {
  const found = all(root, tag).find((one) => !name || one.getAttribute('name') === name);
  if (!found) throw new Error(`there is no <${tag}${name ? ` name="${name}"` : ''}>.`);
  return found;
}

/** Sets the attributes of an element, and adds the element if there is none. The first attribute identifies it. */
export function put(parent: Element, tag: string, attributes: Record<string, string>): Element {
  const [[key, name]] = Object.entries(attributes);
  let element = all(parent, tag).find((one) => one.getAttribute(key) === name);
  if (!element) {
    const document = parent.ownerDocument!;
    element = document.createElement(tag);
    parent.appendChild(element);
    parent.appendChild(document.createTextNode('\n'));
  }
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value);
  return element;
}

const all = (root: Element, tag: string) => Array.from(root.getElementsByTagName(tag));
