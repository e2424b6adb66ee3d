import { mayMark } from './may-mark';

const tutorBatch = { tutor: true, canMarkAttendance: true, totalStudents: 30, totalSubjects: 9 };

it.each([
  { type: 'Daily', batch: tutorBatch, isAllowed: true },
  {
    type: 'Daily',
    batch: { ...tutorBatch, canMarkAttendance: false, totalSubjects: 0 },
    isAllowed: true,
  },
  { type: 'Daily', batch: { ...tutorBatch, tutor: null }, isAllowed: false },
  { type: 'Daily', batch: { ...tutorBatch, totalStudents: 0 }, isAllowed: false },
  { type: 'SubjectWise', batch: { ...tutorBatch, tutor: false }, isAllowed: true },
  { type: 'SubjectWise', batch: { ...tutorBatch, canMarkAttendance: false }, isAllowed: false },
  { type: 'SubjectWise', batch: { ...tutorBatch, totalSubjects: 0 }, isAllowed: false },
  { type: undefined, batch: tutorBatch, isAllowed: false },
])('allows marking $batch with the register "$type": $isAllowed', ({ type, batch, isAllowed }) =>
  expect(mayMark(batch, type)).toBe(isAllowed),
);
