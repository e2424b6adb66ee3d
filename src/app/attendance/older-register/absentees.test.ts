import { withHalf } from '../marking/mark-attendance/register';
import { monthOf } from './academic-days';
import { isAbsent, itemOf, rowOf, toggled } from './absentees';

const student = (rest: object = {}) => rowOf({ student_id: 7, eligible: true, ...rest });
const missed = (forenoon: boolean | null, afternoon: boolean | null) =>
  student({ absent: true, attendance: { forenoon, afternoon, reason: 'Flu' } });

it.each([
  ['present', student(), { absent: false }],
  ['absent half a day', missed(true, false), { reason: 'Flu', forenoon: true, afternoon: false }],
  [
    'absent, without half days at the server',
    missed(false, false),
    { reason: 'Flu', forenoon: false, afternoon: false },
  ],
  ['made absent', toggled(student()), { reason: '', forenoon: true, afternoon: true }],
  ['made present', toggled(missed(true, true)), { absent: false }],
  ['absent in neither half', withHalf(missed(true, false), 'isForenoon', false), { absent: false }],
])('saves who is %s', (_, row, item) => {
  expect(itemOf(row, true)).toEqual({ student_id: 7, ...item });
  expect(isAbsent(row)).toBe(!('absent' in item));
});

it('knows no half days in a lesson', () => {
  expect(itemOf(missed(true, false), false)).toEqual({ student_id: 7, reason: 'Flu' });
});

it('reads the months of the server', () => {
  expect(monthOf('JUN 2024')).toEqual(new Date(2024, 5, 1));
});
