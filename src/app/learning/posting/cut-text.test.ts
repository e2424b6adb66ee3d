import { cutText } from './cut-text';

it.each([
  ['a'.repeat(1500), 'a'.repeat(1000)],
  ['🙂'.repeat(501), '🙂'.repeat(500)],
  [`a${'🙂'.repeat(500)}`, `a${'🙂'.repeat(499)}`],
  ['short', 'short'],
])('cuts text %# without splitting an emoji', (text, cut) => expect(cutText(text)).toBe(cut));
