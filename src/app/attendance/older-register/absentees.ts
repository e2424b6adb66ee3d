import { Id, Model } from '../../core/models/model';
import { AttendanceType } from '../attendance';
import { afterTap, AttendanceRow, typeOf } from '../marking/mark-attendance/register';

const { ABSENT, PRESENT } = AttendanceType;

/** A student in the older register. */
export class StudentAttendanceEntry extends Model {
  declare studentId: Id;
  declare studentName?: string | null;
  declare rollNumber?: Id | null;
  declare photo?: string | null;
  /** False on days before the student joined the school. */
  declare eligible?: boolean;
  declare absent?: boolean;
  declare attendance?: {
    forenoon?: boolean | null;
    afternoon?: boolean | null;
    reason?: string | null;
  } | null;
}

/** A student with the marks on the screen, which are saved with the whole class. */
export interface AbsenteeRow extends AttendanceRow {
  photo?: string | null;
  isEligible: boolean;
}

export function rowOf(record: object): AbsenteeRow {
  const student = new StudentAttendanceEntry(record);
  const { forenoon, afternoon, reason } = (student.absent && student.attendance) || {};
  // A record with both halves false is still an absence. `typeOf` would read it as present, so use null.
  const hasHalves = forenoon !== false || afternoon !== false;
  return {
    id: student.studentId,
    attendanceId: null,
    name: student.studentName ?? '',
    rollNumber: student.rollNumber,
    photo: student.photo,
    isEligible: student.eligible === true,
    type: student.absent === true ? ABSENT : PRESENT,
    isForenoon: hasHalves ? (forenoon ?? null) : null,
    isAfternoon: hasHalves ? (afternoon ?? null) : null,
    reason: reason ?? '',
  };
}

export const isAbsent = (row: AbsenteeRow): boolean => typeOf(row) === ABSENT;

/** Marks a student as absent, with both halves of the day and no reason, or as present. */
export const toggled = (row: AbsenteeRow): AbsenteeRow => ({
  ...row,
  ...afterTap(row, ABSENT),
  reason: '',
});

/** The student's entry in the request. Only daily registers have halves of the day. */
export function itemOf(row: AbsenteeRow, isDaily: boolean): object {
  if (!isAbsent(row)) return { student_id: row.id, absent: false };
  const { id: student_id, reason, isForenoon, isAfternoon } = row;
  return {
    student_id,
    reason,
    ...(isDaily && { forenoon: !!isForenoon, afternoon: !!isAfternoon }),
  };
}
