import { Pipe, PipeTransform } from '@angular/core';

const IN_ADDRESS = '[-a-z0-9+&@#/%=~_|$?!:,.]';
const IN_BRACKETS = '\\([-a-z0-9+&@#/%=~_|$?!:.]*\\)';
const WEB_ADDRESS = `(?:www\\.|ftp\\.|(?:https?|ftp|file)://)(?:${IN_BRACKETS}|${IN_ADDRESS})*(?:${IN_BRACKETS}|[a-z0-9+&@#/%=~_|$][^\\s,><]+[^\\s[",><]*)`;
// Without these limits, the search through a long text without spaces takes minutes.
const MAIL_ADDRESS = '(?:mailto:)?[a-z0-9._-]{1,64}@[a-z0-9._-]{1,255}\\.[a-z0-9_-]+';
const PHONE_NUMBER = '\\+\\d{1,2}[.\\-\\s]?\\d{3}[.-]?\\d{3}[.-]?\\d{4}';
const LINKABLE = new RegExp(
  `(?<web>${WEB_ADDRESS})|(?<mail>${MAIL_ADDRESS})|(?<phone>${PHONE_NUMBER})`,
  'gi',
);

/** These never become links. The address of a file leads nowhere on a phone. */
const EXCLUDED = /^(mailto|file):/i;
/** The same, and all addresses that are not written in full. */
const EXCLUDED_IF_ONLY_FULL = /^(mailto:|file:|www\.|\+)/i;

/**
 * Turns web addresses, e-mail addresses and phone numbers in a text or in HTML into links. With `onlyFull`,
 * phone numbers and "www.school.example" stay text. Pages use `<server-markup findLinks />`.
 */
@Pipe({ name: 'parseHyperlink' })
export class ParseHyperlinkPipe implements PipeTransform {
  transform(text: string | null | undefined, onlyFull = false): string {
    // Parse the HTML outside the page, so that its scripts don't run and its images don't load.
    const { body } = new DOMParser().parseFromString(text ?? '', 'text/html');
    const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
    const unlinked: Text[] = [];
    while (texts.nextNode()) {
      const node = texts.currentNode as Text;
      if (!node.parentElement?.closest('a, script, style')) unlinked.push(node);
    }
    for (const node of unlinked)
      node.replaceWith(...withLinks(node.data, onlyFull ? EXCLUDED_IF_ONLY_FULL : EXCLUDED));
    return body.innerHTML;
  }
}

function withLinks(text: string, excluded: RegExp): (string | Node)[] {
  const parts: (string | Node)[] = [];
  let end = 0;
  for (const { 0: match, groups, index } of text.matchAll(LINKABLE)) {
    const found = groups?.['web'] ? withoutSentenceEnd(match) : match;
    parts.push(text.slice(end, index), excluded.test(found) ? found : linkTo(found, groups));
    end = index + found.length;
  }
  return [...parts, text.slice(end)];
}

/** Removes the full stop from "www.a.example/trip.", but keeps the bracket of "/wiki/Rome_(city)". */
const withoutSentenceEnd = (address: string): string =>
  address.replace(address.includes('(') ? /[.!?:;'"’”»،؛؟]{1,9}$/ : /[.!?:;'"’”»،؛؟)]{1,9}$/, '');

function linkTo(found: string, groups?: Record<string, string>): Node {
  const link = document.createElement('a');
  link.textContent = found;
  if (groups?.['mail']) {
    link.setAttribute('href', found);
    link.setAttribute('target-data', 'mailopen');
  } else if (groups?.['phone']) {
    link.href = `tel:${found}`;
  } else {
    link.textContent = /^\w+:\/\//.test(found) ? found : `http://${found}`;
    link.setAttribute('href', link.textContent);
  }
  return link;
}
