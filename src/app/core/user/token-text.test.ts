import { tokenText } from './token-text';

it.each([
  { role: 'guardian', byPassword: true, text: 'abc;student_id=7' },
  { role: 'guardian', byPassword: false, text: 'abc;student_id=7' },
  { role: 'student', byPassword: true, text: 'abc;student_id=7' },
  { role: 'student', byPassword: false, text: 'abc' },
  { role: 'employee', byPassword: true, text: 'abc' },
  { role: 'admin', byPassword: false, text: 'abc' },
])(
  'writes the token of a $role (by password: $byPassword) as "$text"',
  ({ role, byPassword, text }) => {
    expect(tokenText(role, 'abc', 7, byPassword)).toBe(text);
  },
);
