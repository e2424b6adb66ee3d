import { withHalf } from '../marking/mark-attendance/register';
import { monthOf } from './academic-days';
import { isAbsent, itemOf, rowOf, toggled } from './absentees';

const student = (rest: object = {}) => rowOf({ student_id: 7, eligible: true, ...rest });
const absentStudent = (forenoon: boolean | null, afternoon: boolean | null) =>
  student({ absent: true, attendance: { forenoon, afternoon, reason: 'Flu' } });

it.each([
  ['present', student(), { absent: false }],
  [
    'absent half a day',
    absentStudent(true, false),
    { reason: 'Flu', forenoon: true, afternoon: false },
  ],
  [
    'absent on the server, without half days',
    absentStudent(false, false),
    { reason: 'Flu', forenoon: false, afternoon: false },
  ],
  ['marked as absent', toggled(student()), { reason: '', forenoon: true, afternoon: true }],
  ['marked as present', toggled(absentStudent(true, true)), { absent: false }],
  [
    'absent in neither half',
    withHalf(absentStudent(true, false), 'isForenoon', false),
    { absent: false },
  ],
])('saves a student who is %s', (_, row, item) => {
  expect(itemOf(row, true)).toEqual({ student_id: 7, ...item });
  expect(isAbsent(row)).toBe(!('absent' in item));
});

it('saves no half days for a lesson', () => {
  expect(itemOf(absentStudent(true, false), false)).toEqual({ student_id: 7, reason: 'Flu' });
});

it('reads the names of months from the server', () => {
  expect(monthOf('JUN 2024')).toEqual(new Date(2024, 5, 1));
});
