import { shownCounterpart } from './counterpart';
import { Counterpart } from './models';

it.each<[string, Counterpart | undefined, object]>([
  [
    'a student',
    { profile: { fullName: 'Ada', role: 'student' } },
    { name: 'Ada', role: 'student' },
  ],
  [
    'a guardian, by their own name instead of their child’s name',
    { profile: { fullName: 'Ada', guardianName: 'Ruth', role: 'guardian' } },
    { name: 'Ruth', role: 'guardian' },
  ],
  [
    'a guardian who has responded to a broadcast',
    { role: 'guardian', profile: [{ guardian_name: 'Ruth', profile_photo: 'r.svg' }] },
    { name: 'Ruth', photo: 'r.svg', role: 'guardian' },
  ],
  [
    'a deleted user, without their role',
    { isDeleted: true, profile: { fullName: 'Ada', role: 'student' } },
    { name: 'Ada' },
  ],
  ['no name for a deleted user without a profile', { isDeleted: true }, {}],
  ['no name if the server sends no counterpart', undefined, {}],
])('shows %s', (_, counterpart, shown) => {
  expect(shownCounterpart(counterpart)).toEqual(shown);
});
