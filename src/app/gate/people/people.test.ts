import { GatePersonData, ownerOf } from './people';

it.each([
  ['12', ['120', '12'], 1],
  ['a12', ['A120', 'A12'], 1],
  ['12', ['120', '4120'], undefined],
  ['12', [], undefined],
  // The server can also find people by other codes on their cards.
  ['5901234123457', ['120', '121'], 0],
  ['5901234123457', [undefined], 0],
])('finds the owner of the card %s among the numbers %j', (code, numbers, owner) => {
  const people = numbers.map((admission_no, id) => new GatePersonData({ id, admission_no }));
  expect(ownerOf(people, code)?.id).toBe(owner);
});
