import { RegisterReply } from '../../attendance.service';
import {
  afterTap,
  AttendanceRow,
  isAllAbsent,
  itemOf,
  markAll,
  registerOf,
  typeOf,
  withHalf,
} from './register';

const late = { attendance_type: 'Late' };

/** The only student of a register, with what the server holds about him. */
function studentWith(attendance: object | null): AttendanceRow {
  const student = { id: 7, full_name: 'Amara Okafor', attendance };
  return registerOf({ success: true, students: [student] } as RegisterReply).rows[0];
}
const present = studentWith(null);
const absent = afterTap(present, 'Absent');
const away = { student_id: 7, reason: null };
const there = { student_id: 7, absent: false };

it.each<[string, AttendanceRow, object, object]>([
  ['present', present, there, there],
  ['absent', absent, { ...away, forenoon: true, afternoon: true }, away],
  ['late', afterTap(absent, 'Late'), away, away],
  ['absent and back', afterTap(absent, 'Absent'), there, there],
  [
    'absent in the afternoon',
    withHalf(absent, 'isForenoon', false),
    { ...away, forenoon: false, afternoon: true },
    away,
  ],
  [
    'absent as the server had it, without half days',
    studentWith({ id: 1, forenoon: false, afternoon: false }),
    { ...away, forenoon: false, afternoon: false },
    away,
  ],
  [
    'late with a reason',
    studentWith({ id: 1, attendance_label: late, reason: 'Bus' }),
    { ...away, reason: 'Bus' },
    { ...away, reason: 'Bus' },
  ],
])('saves who is %s, for a day and for a lesson', (_, row, day, lesson) => {
  expect(itemOf(row, 'Daily')).toEqual(day);
  expect(itemOf(row, 'SubjectWise')).toEqual(lesson);
});

it('takes who missed neither half day for present, and lets him miss the other half', () => {
  const forenoonOnly = withHalf(absent, 'isAfternoon', false);
  const neither = withHalf(forenoonOnly, 'isForenoon', false);
  expect(typeOf(neither)).toBe('Present');
  expect(itemOf(neither, 'Daily', () => 12)).toEqual(there);
  expect(typeOf(withHalf(neither, 'isAfternoon', true))).toBe('Absent');
  expect(typeOf(afterTap(neither, 'Absent'))).toBe('Absent');
  // Ticked and unticked again, where the server knew of no half days.
  const unknown = studentWith({ id: 1 });
  const ticked = withHalf(unknown, 'isForenoon', true);
  expect([unknown, withHalf(ticked, 'isForenoon', false)].map(typeOf)).toEqual([
    'Absent',
    'Present',
  ]);
});

it('names the label of a mark, and null where the school has none for it', () => {
  const labelOf = (type: string) => (type === 'Late' ? 12 : null);
  expect(itemOf(afterTap(present, 'Late'), 'Daily', labelOf)).toEqual({
    ...away,
    attendance_label_id: 12,
  });
  expect(itemOf(present, 'Daily', labelOf)).toEqual({ ...there, attendance_label_id: null });
});

it('marks all absent and present, and knows when all are', () => {
  const rows = [present, afterTap(present, 'Late')];
  expect([[], rows, markAll(rows, true), markAll(rows, false)].map(isAllAbsent)).toEqual([
    false,
    false,
    true,
    false,
  ]);
});
