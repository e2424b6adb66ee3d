import { RegisteredStudent } from '../attendance.service';
import { rowsOf, shownBy } from './class-report';

const student = (id: number, attendance?: object | null): RegisteredStudent => ({
  id,
  full_name: `Student ${id}`,
  roll_number: `${id}`,
  admission_no: `A${id}`,
  attendance: attendance as RegisteredStudent['attendance'],
});
const labelled = (attendance_type: string) => ({ attendance_label: { attendance_type } });

const rows = rowsOf([
  student(1),
  student(2, null),
  student(3, {}),
  student(4, labelled('Late')),
  student(5, labelled('Excursion')),
  student(6, labelled('Absent')),
]);

it('counts students without a record as present, and records without a label as absences', () => {
  expect(rows.map(({ type }) => type)).toEqual([
    'Present',
    'Present',
    'Absent',
    'Late',
    'Excursion',
    'Absent',
  ]);
});

it.each([
  ['all', [1, 2, 3, 4, 5, 6]],
  ['present', [1, 2]],
  ['absentees', [3, 6]],
  ['late', [4]],
] as const)('shows the right students for the chip "%s"', (chip, ids) => {
  expect(shownBy(chip, rows).map(({ id }) => id)).toEqual(ids);
});

it.each([
  ['RollNo', '1'],
  ['StudentName', 'A1'],
  [undefined, 'A1'],
])('with the order %s, shows the number %s', (order, number) => {
  expect(rowsOf([student(1)], order)[0].number).toBe(number);
});
