import { roleOf } from './role';

it.each([
  ['employee', 'employee'],
  ['student', 'student'],
  ['guardian', 'guardian'],
  ['admin', 'employee'],
  [undefined, undefined],
])('treats %s as %s', (stored, role) => {
  expect(roleOf(stored)).toBe(role);
});
