import { Id, Model } from '../../core/models/model';
import { AttendanceType } from '../attendance';
import { afterTap, AttendanceRow, typeOf } from '../marking/mark-attendance/register';

const { ABSENT, PRESENT } = AttendanceType;

/** A student in the older lists of a class. */
export class StudentAttendanceEntry extends Model {
  declare studentId: Id;
  declare studentName?: string | null;
  declare rollNumber?: Id | null;
  declare photo?: string | null;
  /** False on days before he came to the school. */
  declare eligible?: boolean;
  declare absent?: boolean;
  declare attendance?: {
    forenoon?: boolean | null;
    afternoon?: boolean | null;
    reason?: string | null;
  } | null;
}

/** A student who is marked on the screen, until the whole class is saved. */
export interface AbsenteeRow extends AttendanceRow {
  photo?: string | null;
  isEligible: boolean;
}

export function rowOf(record: object): AbsenteeRow {
  const student = new StudentAttendanceEntry(record);
  const { forenoon, afternoon, reason } = (student.absent && student.attendance) || {};
  // Saved again as it is, such an absence must not turn into a presence.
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

/** An absence begins anew with both halves of the day and without a reason. */
export const toggled = (row: AbsenteeRow): AbsenteeRow => ({
  ...row,
  ...afterTap(row, ABSENT),
  reason: '',
});

/** How a student is saved, with the halves of the day that he missed where the class has a register a day. */
export function itemOf(row: AbsenteeRow, isDaily: boolean): object {
  if (!isAbsent(row)) return { student_id: row.id, absent: false };
  const { id: student_id, reason, isForenoon, isAfternoon } = row;
  return {
    student_id,
    reason,
    ...(isDaily && { forenoon: !!isForenoon, afternoon: !!isAfternoon }),
  };
}
