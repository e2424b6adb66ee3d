import { GatePersonData, ownerOf } from './people';

it.each([
  ['12', ['120', '12'], 1],
  ['a12', ['A120', 'A12'], 1],
  ['12', ['120', '4120'], undefined],
  ['12', [], undefined],
  // The school knows its cards by more than the number.
  ['5901234123457', ['120', '121'], 0],
  ['5901234123457', [undefined], 0],
])('the card %s among %j', (code, numbers, owner) => {
  const people = numbers.map((admission_no, id) => new GatePersonData({ id, admission_no }));
  expect(ownerOf(people, code)?.id).toBe(owner);
});
