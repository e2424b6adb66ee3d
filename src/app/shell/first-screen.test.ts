import { firstScreen } from './first-screen';

const accesstoken = 'token';
const schools = { 101: {} };

it.each([
  { many: true, stored: {}, opens: '/walkthrough', emptied: true },
  { many: true, stored: { accesstoken, schools }, opens: '/walkthrough', emptied: true },
  { many: true, stored: { is_first_launch: true, accesstoken }, opens: '/tabs' },
  { many: true, stored: { is_first_launch: true, schools }, opens: '/schools-list' },
  { many: true, stored: { is_first_launch: true, schools: {} }, opens: '/school-login' },
  { many: true, stored: { is_first_launch: true }, opens: '/school-login' },
  {
    many: false,
    stored: { is_first_launch: true, accesstoken },
    opens: '/tutorial',
    emptied: true,
  },
  { many: false, stored: { accesstoken }, opens: '/tabs' },
  { many: false, stored: {}, opens: '/tutorial' },
  {
    many: false,
    stored: { accesstoken, passwordResetRequired: '1' },
    opens: '/change-password',
  },
  { many: false, stored: { accesstoken, passwordResetRequired: 0 }, opens: '/tabs' },
  { many: false, stored: { passwordResetRequired: 1 }, opens: '/tutorial' },
])('opens $opens (several schools: $many, store: $stored)', ({ many, stored, opens, emptied }) => {
  expect(firstScreen(many, stored)).toEqual({
    address: opens,
    ...(emptied && { emptyStore: true }),
  });
});
