import { roleOf } from './role';

it.each([
  ['employee', 'employee'],
  ['student', 'student'],
  ['guardian', 'guardian'],
  ['admin', 'employee'],
  [undefined, undefined],
])('gives %s the app of %s', (stored, role) => {
  expect(roleOf(stored)).toBe(role);
});
