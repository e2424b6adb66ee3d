import { isEmail } from './is-email';

it.each([
  ['ada.lovelace@school.example', true],
  ['Zoë@SCHOOL.example', true],
  ['"ada l"@school.example', true],
  ['ada@[10.0.0.1]', true],
  ['ada@10.0.0.1', false],
  ['ada@school.e', false],
  ['ada..l@school.example', false],
  ['ada l@school.example', false],
  ['ada@schöol.example', false],
])('%s is a valid address: %s', (text, valid) => {
  expect(isEmail(text)).toBe(valid);
});
