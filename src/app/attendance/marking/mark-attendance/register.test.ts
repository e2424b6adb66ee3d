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

/** A student with this record on the server. */
function studentWith(attendance: object | null): AttendanceRow {
  const student = { id: 7, full_name: 'Amara Okafor', attendance };
  return registerOf({ success: true, students: [student] } as RegisterReply).rows[0];
}
const present = studentWith(null);
const absent = afterTap(present, 'Absent');
const absentItem = { student_id: 7, reason: null };
const presentItem = { student_id: 7, absent: false };

it.each<[string, AttendanceRow, object, object]>([
  ['present', present, presentItem, presentItem],
  ['absent', absent, { ...absentItem, forenoon: true, afternoon: true }, absentItem],
  ['late', afterTap(absent, 'Late'), absentItem, absentItem],
  ['absent and then present again', afterTap(absent, 'Absent'), presentItem, presentItem],
  [
    'absent in the afternoon',
    withHalf(absent, 'isForenoon', false),
    { ...absentItem, forenoon: false, afternoon: true },
    absentItem,
  ],
  [
    'absent on the server, without half days',
    studentWith({ id: 1, forenoon: false, afternoon: false }),
    { ...absentItem, forenoon: false, afternoon: false },
    absentItem,
  ],
  [
    'late with a reason',
    studentWith({ id: 1, attendance_label: late, reason: 'Bus' }),
    { ...absentItem, reason: 'Bus' },
    { ...absentItem, reason: 'Bus' },
  ],
])('saves a student who is %s, for a day and for a lesson', (_, row, day, lesson) => {
  expect(itemOf(row, 'Daily')).toEqual(day);
  expect(itemOf(row, 'SubjectWise')).toEqual(lesson);
});

it('counts a student as present while neither half of the day is ticked', () => {
  const forenoonOnly = withHalf(absent, 'isAfternoon', false);
  const neither = withHalf(forenoonOnly, 'isForenoon', false);
  expect(typeOf(neither)).toBe('Present');
  expect(itemOf(neither, 'Daily', () => 12)).toEqual(presentItem);
  expect(typeOf(withHalf(neither, 'isAfternoon', true))).toBe('Absent');
  expect(typeOf(afterTap(neither, 'Absent'))).toBe('Absent');
  // The server sent no half days. The user ticks one and unticks it again.
  const unknown = studentWith({ id: 1 });
  const ticked = withHalf(unknown, 'isForenoon', true);
  expect([unknown, withHalf(ticked, 'isForenoon', false)].map(typeOf)).toEqual([
    'Absent',
    'Present',
  ]);
});

it('sends the label of a mark, or null if the school has none for it', () => {
  const labelOf = (type: string) => (type === 'Late' ? 12 : null);
  expect(itemOf(afterTap(present, 'Late'), 'Daily', labelOf)).toEqual({
    ...absentItem,
    attendance_label_id: 12,
  });
  expect(itemOf(present, 'Daily', labelOf)).toEqual({ ...presentItem, attendance_label_id: null });
});

it('marks all students as absent or present, and detects that all are absent', () => {
  const rows = [present, afterTap(present, 'Late')];
  expect([[], rows, markAll(rows, true), markAll(rows, false)].map(isAllAbsent)).toEqual([
    false,
    false,
    true,
    false,
  ]);
});
