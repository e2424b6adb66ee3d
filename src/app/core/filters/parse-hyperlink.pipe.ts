import { Pipe, PipeTransform } from '@angular/core';

const IN_ADDRESS = '[-a-z0-9+&@#/%=~_|$?!:,.]';
const IN_BRACKETS = '\\([-a-z0-9+&@#/%=~_|$?!:.]*\\)';
const WEB_ADDRESS = `(?:www\\.|ftp\\.|(?:https?|ftp|file)://)(?:${IN_BRACKETS}|${IN_ADDRESS})*(?:${IN_BRACKETS}|[a-z0-9+&@#/%=~_|$][^\\s,><]+[^\\s[",><]*)`;
// With these limits, a long text without blanks can't keep the app busy for minutes.
const MAIL_ADDRESS = '(?:mailto:)?[a-z0-9._-]{1,64}@[a-z0-9._-]{1,255}\\.[a-z0-9_-]+';
const PHONE_NUMBER = '\\+\\d{1,2}[.\\-\\s]?\\d{3}[.-]?\\d{3}[.-]?\\d{4}';
const LINKABLE = new RegExp(
  `(?<web>${WEB_ADDRESS})|(?<mail>${MAIL_ADDRESS})|(?<phone>${PHONE_NUMBER})`,
  'gi',
);

/** A file's address leads nowhere on a phone. */
const NO_LINK = /^(mailto|file):/i;
const SHORT = /^(mailto:|file:|www\.|\+)/i;

/**
 * Makes links of the web addresses, mail addresses and phone numbers in a text, which may hold markup.
 * With `onlyFull`, phone numbers and "www.school.example" stay text.
 */
@Pipe({ name: 'parseHyperlink' })
export class ParseHyperlinkPipe implements PipeTransform {
  transform(text: string | null | undefined, onlyFull = false): string {
    // Parsed apart from the page, where nothing in it runs or loads.
    const { body } = new DOMParser().parseFromString(text ?? '', 'text/html');
    const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
    const plain: Text[] = [];
    while (texts.nextNode()) {
      const node = texts.currentNode as Text;
      if (!node.parentElement?.closest('a, script, style')) plain.push(node);
    }
    for (const node of plain) node.replaceWith(...withLinks(node.data, onlyFull ? SHORT : NO_LINK));
    return body.innerHTML;
  }
}

function withLinks(text: string, plain: RegExp): (string | Node)[] {
  const parts: (string | Node)[] = [];
  let end = 0;
  for (const { 0: match, groups, index } of text.matchAll(LINKABLE)) {
    const found = groups?.['web'] ? withoutSentenceEnd(match) : match;
    parts.push(text.slice(end, index), plain.test(found) ? found : linkTo(found, groups));
    end = index + found.length;
  }
  return [...parts, text.slice(end)];
}

/** "Sign up at www.a.example/trip." has no full stop in its address, but "/wiki/Rome_(city)" has a bracket. */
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
