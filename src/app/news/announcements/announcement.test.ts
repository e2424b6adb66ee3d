import { strip } from './announcement';

describe('strip', () => {
  it.each([
    ['<P class="a">One <b>word</b></P>\n<p>more', 'One word\nmore'],
    ['Marks < 5 and > 3 &amp; more', 'Marks  3 &amp; more'],
    ['Marks < 5', 'Marks < 5'],
    ['x'.repeat(200), 'x'.repeat(145)],
    [2026, '2026'],
    [undefined, ''],
    [null, ''],
  ])('returns the beginning of %j without tags', (content, words) => {
    expect(strip(content)).toBe(words);
  });
});
