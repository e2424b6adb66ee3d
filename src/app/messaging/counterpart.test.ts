import { shownCounterpart } from './counterpart';
import { Counterpart } from './models';

it.each<[string, Counterpart | undefined, object]>([
  [
    'a student',
    { profile: { fullName: 'Ada', role: 'student' } },
    { name: 'Ada', role: 'student' },
  ],
  [
    'a guardian, whose ward has the other name',
    { profile: { fullName: 'Ada', guardianName: 'Ruth', role: 'guardian' } },
    { name: 'Ruth', role: 'guardian' },
  ],
  [
    'a guardian who has answered a broadcast',
    { role: 'guardian', profile: [{ guardian_name: 'Ruth', profile_photo: 'r.svg' }] },
    { name: 'Ruth', photo: 'r.svg', role: 'guardian' },
  ],
  [
    'somebody who has left, without a role',
    { isDeleted: true, profile: { fullName: 'Ada', role: 'student' } },
    { name: 'Ada' },
  ],
  ['nobody for an account of which nothing is left', { isDeleted: true }, {}],
  ['nobody where the server names none', undefined, {}],
])('shows %s', (_who, counterpart, shown) => {
  expect(shownCounterpart(counterpart)).toEqual(shown);
});
