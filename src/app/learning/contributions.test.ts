import { mayDelete, voteKind } from './contributions';

it.each([
  [undefined, 'up', 'up'],
  [0, 'down', 'down'],
  [1, 'up', 'cancel'],
  [1, 'down', 'down'],
  [-1, 'down', 'cancel'],
  [-1, 'up', 'up'],
] as const)('after the vote %s, a tap on "%s" sends "%s"', (vote, tapped, kind) =>
  expect(voteKind({ vote }, tapped)).toBe(kind),
);

it.each([
  ['Instructor', 7, 8, true],
  ['Admin', 7, undefined, true],
  ['Learner', 7, '7', true],
  ['Learner', 7, 8, false],
  ['instructor', 7, 8, false],
  ['Learner', undefined, undefined, false],
])('%s %s may delete a text of user %s: %s', (role, id, userId, may) =>
  expect(mayDelete({ role, id: id! }, { id: 1, userId })).toBe(may),
);
