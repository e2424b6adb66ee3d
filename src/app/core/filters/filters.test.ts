/*
 * Checks the pipes and plainText on literal input and output, without TestBed. Several tests take
 * `transform` off its instance and call it alone, so those methods must not depend on `this`. The
 * expected markup is compared as an exact string, so even a change in attribute order or escaping
 * fails.
 */
import { JoinedPipe } from './joined.pipe';
import { KeyValuePipe } from './key-value.pipe';
import { ParseHyperlinkPipe } from './parse-hyperlink.pipe';
import { plainText } from './plain-text';
import { ReplacePipe } from './replace.pipe';
import { SortPipe } from './sort.pipe';
import { TrimPipe } from './trim.pipe';

describe('sort', () => {
  const { transform: sort } = new SortPipe();
  const rows = [3, 'b', null, 1, 'A'].map((id) => ({ id }));

  // "DESC" shows that the letter case of the order does not matter. The row with null is dropped
  // when sorting, but stays in the unsorted list.
  it.each([
    { order: 'asc', ids: [1, 3, 'A', 'b'], result: 'numbers, then texts, without other values' },
    { order: 'DESC', ids: ['b', 'A', 3, 1], result: 'the same in reverse order' },
    {
      order: 'random',
      ids: [3, 'b', null, 1, 'A'],
      result: 'the unsorted list for "random"',
    },
  ])('returns $result', ({ order, ids }) => {
    expect(sort(rows, order, 'id').map((row) => row.id)).toEqual(ids);
    // The cases share `rows`, so sorting in place would also change the input of the next case.
    expect(rows[0].id, 'the original list is unchanged').toBe(3);
  });

  // Compared as texts, these would come out as 10, 2, 9.
  it('compares numbers by value', () => expect(sort([10, 9, 2])).toEqual([2, 9, 10]));
});

describe('parseHyperlink', () => {
  const parse = (text?: string) => new ParseHyperlinkPipe().transform(text);
  const link = (address: string, text = address) => `<a href="${address}">${text}</a>`;
  const mail = (address: string) => `<a href="${address}" target-data="mailopen">${address}</a>`;

  // Closing punctuation stays outside a link, but a bracket that was opened within the address
  // belongs to it. Existing links and attributes are left alone, and "&amp;" is not escaped twice.
  // A phone number needs both the plus and the hyphens here. In the case with "onclick", the quote
  // becomes part of the address and must be escaped in href, or it would end the attribute and
  // start a new one.
  it.each([
    ['see www.a.example, then', `see ${link('http://www.a.example')}, then`],
    [
      'HTTPS://a.example/x ftp://b.example',
      `${link('HTTPS://a.example/x')} ${link('ftp://b.example')}`,
    ],
    ['(see www.a.example/x).', `(see ${link('http://www.a.example/x')}).`],
    ['http://a.example/Rome_(city)؟', `${link('http://a.example/Rome_(city)')}؟`],
    ['http://a.example/x\nnext', `${link('http://a.example/x')}\nnext`],
    ['http://a.example/?a=1&amp;b=2', link('http://a.example/?a=1&amp;b=2')],
    ['<a href="http://a.example">http://a.example</a>', link('http://a.example')],
    ['<img src="http://a.example/x.png">', '<img src="http://a.example/x.png">'],
    ['to ms.hart@a.example now', `to ${mail('ms.hart@a.example')} now`],
    ['mailto:hart@a.example', 'mailto:hart@a.example'],
    ['+44 207-946-0958', '<a href="tel:+44 207-946-0958">+44 207-946-0958</a>'],
    ['207-946-0958 +44 207 946 0958', '207-946-0958 +44 207 946 0958'],
    [
      '1 < 2 "www.a.example"onclick=x',
      '1 &lt; 2 "<a href="http://www.a.example&quot;onclick=x">http://www.a.example"onclick=x</a>',
    ],
    [undefined, ''],
    ['file:///etc/hosts', 'file:///etc/hosts'],
  ])('%s', (text, markup) => expect(parse(text)).toBe(markup));

  it('is fast for a long text without spaces', () => {
    // A pattern that rescans the rest of a run from each position would need about 5 billion steps
    // for 100,000 characters.
    const start = performance.now();
    parse(`${'a'.repeat(100_000)} www.${'.'.repeat(100_000)}x`);
    expect(performance.now() - start).toBeLessThan(2000);
  });

  it('with onlyFull, makes links only of complete addresses', () => {
    const text = 'www.a.example +44 207-946-0958 ';
    expect(new ParseHyperlinkPipe().transform(`${text}ftp.a.example`, true)).toBe(
      text + link('http://ftp.a.example'),
    );
  });
});

it('plainText removes the tags from HTML and keeps its lines', () => {
  const markup =
    '<p>Ben &amp; <b>Ada</b>,</p>one<br/>1 < 2<style>p{}</style><img src=x onerror=alert(1)>';
  expect(plainText(markup)).toBe('Ben & Ada,\none\n1 < 2');
  expect(plainText(null)).toBe('');
});

it('trim cuts characters off at either end', () => {
  const { transform: trim } = new TrimPipe();
  // "right" returns what is left after cutting 8 characters off the end, "left" returns those last
  // 8. For the 13 characters of "timetable.pdf" that is 5 and 8. An emoji counts as one character
  // although it takes two UTF-16 units, so none is split.
  const cut = (name: string | number) => [trim(name, 'right', 8), trim(name, 'left', 8)];
  expect(cut('timetable.pdf')).toEqual(['timet', 'able.pdf']);
  expect(cut('a.pdf')).toEqual(['', 'a.pdf']);
  expect(cut('🏫🏫🏫1234567')).toEqual(['🏫🏫', '🏫1234567']);
  expect(cut(2026)).toEqual(['', '2026']);
});

// Both spaces are replaced, so each search text applies to all its occurrences.
it('replace replaces each text by the one at the same position', () => {
  const { transform: replace } = new ReplacePipe();
  expect(replace('total - paid', ['-', ' '], ['_', '_'])).toBe('total___paid');
});

// Angular's own keyvalue pipe sorts by key by default and would put "address" first.
it("keyvalue keeps the server's order", () => {
  const { transform: keyvalue } = new KeyValuePipe();
  expect(keyvalue({ name: 1, address: 2 }).map(({ key }) => key)).toEqual(['name', 'address']);
  expect(keyvalue(undefined)).toEqual([]);
});

// Null, undefined and empty texts are left out together with their separator, but 0 counts as a
// value.
it.each([
  { parts: ['09:00', '10:30'], text: '09:00 - 10:30' },
  { parts: ['09:00', undefined], text: '09:00' },
  { parts: [null, ''], text: '' },
  { parts: [0, 'A'], text: '0 - A' },
])('joins the existing parts of $parts', ({ parts, text }) =>
  expect(new JoinedPipe().transform(parts)).toBe(text),
);
