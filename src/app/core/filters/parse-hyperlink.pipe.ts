import { Pipe, PipeTransform } from '@angular/core';

const IN_ADDRESS = '[-a-z0-9+&@#/%=~_|$?!:,.]';
const IN_BRACKETS = '\\([-a-z0-9+&@#/%=~_|$?!:.]*\\)';
const WEB_ADDRESS = `(?:www\\.|ftp\\.|(?:https?|ftp|file)://)(?:${IN_BRACKETS}|${IN_ADDRESS})*(?:${IN_BRACKETS}|[a-z0-9+&@#/%=~_|$][^\\s,><]+[^\\s[",><]*)`;
const MAIL_ADDRESS = '(?:mailto:)?[a-z0-9._-]+@[a-z0-9._-]+\\.[a-z0-9_-]+';
const PHONE_NUMBER = '\\+\\d{1,2}[.\\-\\s]?\\d{3}[.-]?\\d{3}[.-]?\\d{4}';
const LINKABLE = new RegExp(
  `(?<web>${WEB_ADDRESS})|(?<mail>${MAIL_ADDRESS})|(?<phone>${PHONE_NUMBER})`,
  'gi',
);

/** Makes links of the web addresses, mail addresses and phone numbers in a text, which may hold markup. */
@Pipe({ name: 'parseHyperlink' })
export class ParseHyperlinkPipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    // Parsed apart from the page, where nothing in it runs or loads.
    const { body } = new DOMParser().parseFromString(text ?? '', 'text/html');
    const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
    const plain: Text[] = [];
    while (texts.nextNode()) {
      const node = texts.currentNode as Text;
      if (!node.parentElement?.closest('a, script, style')) plain.push(node);
    }
    for (const node of plain) node.replaceWith(...withLinks(node.data));
    return body.innerHTML;
  }
}

function withLinks(text: string): (string | Node)[] {
  const parts: (string | Node)[] = [];
  let end = 0;
  for (const match of text.matchAll(LINKABLE)) {
    parts.push(text.slice(end, match.index), linkTo(match));
    end = match.index + match[0].length;
  }
  return [...parts, text.slice(end)];
}

function linkTo({ 0: found, groups }: RegExpExecArray): string | Node {
  if (found.toLowerCase().startsWith('mailto:')) return found;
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
