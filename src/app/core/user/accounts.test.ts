import { accountsOf } from './accounts';

it('lists the employee, and then each child of the guardian with the guardian’s token', () => {
  const accounts = accountsOf([
    { role: 'employee', userId: 7, accessToken: 'e', profile: { id: 201, fullName: 'Ada' } },
    {
      role: 'guardian',
      userId: 9,
      accessToken: 'g',
      profile: [
        { id: 1001, fullName: 'Ben' },
        { id: 1002, fullName: 'Cleo' },
      ],
    },
    { role: 'guardian', userId: 10, accessToken: 'n', profile: null },
  ]);
  expect(accounts).toEqual([
    { id: 201, fullName: 'Ada', role: 'employee', token: 'e', userId: 7 },
    { id: 1001, fullName: 'Ben', role: 'guardian', token: 'g', userId: 9 },
    { id: 1002, fullName: 'Cleo', role: 'guardian', token: 'g', userId: 9 },
  ]);
});
