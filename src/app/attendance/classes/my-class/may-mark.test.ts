import { mayMark } from './may-mark';

const full = { tutor: true, canMarkAttendance: true, totalStudents: 30, totalSubjects: 9 };

it.each([
  { type: 'Daily', batch: full, may: true },
  { type: 'Daily', batch: { ...full, canMarkAttendance: false, totalSubjects: 0 }, may: true },
  { type: 'Daily', batch: { ...full, tutor: null }, may: false },
  { type: 'Daily', batch: { ...full, totalStudents: 0 }, may: false },
  { type: 'SubjectWise', batch: { ...full, tutor: false }, may: true },
  { type: 'SubjectWise', batch: { ...full, canMarkAttendance: false }, may: false },
  { type: 'SubjectWise', batch: { ...full, totalSubjects: 0 }, may: false },
  { type: undefined, batch: full, may: false },
])('$batch with a register "$type": $may', ({ type, batch, may }) =>
  expect(mayMark(batch, type)).toBe(may),
);
