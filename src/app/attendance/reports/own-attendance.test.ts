import { StudentAbsentPeriod, startsMonth } from './own-attendance';

it.each([
  ['2026-03-02', undefined, true],
  ['2026-03-02', '2026-03-31', false],
  ['2026-03-31', '2026-04-01', true],
  ['2026-03-02', '2025-03-02', true],
])('%s after %s starts a month: %s', (date, previous, starts) => {
  expect(startsMonth(date, previous)).toBe(starts);
});

it.each([
  [
    [{ employee_name: 'Ann' }, { employee_name: 'Bo' }],
    ['Ann', 'Bo'],
  ],
  [{ employee_name: 'Ann' }, ['Ann']],
  [null, []],
  [undefined, []],
])('reads the teachers of a lesson from %j', (employee_data, names) => {
  const { employeeData } = new StudentAbsentPeriod({ employee_data });
  expect(employeeData.map(({ employeeName }) => employeeName)).toEqual(names);
});
