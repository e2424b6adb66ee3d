import { assertSuccess } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AttendanceRegisterType, AttendanceType } from '../../attendance';
import { RegisterReply } from '../../attendance.service';
import { inOrder } from '../../student-order';

const { PRESENT, ABSENT } = AttendanceType;
const { SUBJECT_WISE } = AttendanceRegisterType;

/** A student in the register, as he is marked on the screen. */
export interface AttendanceRow {
  /** The student's. */
  id: Id;
  /** Of what the server holds about him; null for who was there. */
  attendanceId: Id | null;
  name: string;
  admissionNumber?: Id | null;
  rollNumber?: Id | null;
  type: string;
  /** Null where the server has never been told, which is not the same as false. */
  isForenoon: boolean | null;
  isAfternoon: boolean | null;
  reason: string | null;
}

/** The register of a class for a day or a lesson. */
export interface Register {
  rows: AttendanceRow[];
  /** It is too late to change it. */
  isLocked: boolean;
  /** Whether students can be marked late. */
  isCustomAttendanceEnabled: boolean;
}

export function registerOf(reply: RegisterReply, sortBy?: string): Register {
  const { students, is_attendance_locked, ...flags } = assertSuccess(reply);
  const rows = (students ?? []).map(({ attendance, ...student }): AttendanceRow => {
    // Saved again as it is, such an absence must not turn into a presence.
    const hasHalves = attendance?.forenoon !== false || attendance.afternoon !== false;
    return {
      id: student.id,
      attendanceId: attendance?.id ?? null,
      name: student.full_name ?? '',
      admissionNumber: student.admission_no,
      rollNumber: student.roll_number,
      type: attendance ? (attendance.attendance_label?.attendance_type ?? ABSENT) : PRESENT,
      isForenoon: hasHalves ? (attendance?.forenoon ?? null) : null,
      isAfternoon: hasHalves ? (attendance?.afternoon ?? null) : null,
      reason: attendance?.reason ?? null,
    };
  });
  return {
    rows: inOrder(rows, sortBy, (row) => row),
    isLocked: !!is_attendance_locked,
    isCustomAttendanceEnabled:
      !!flags.is_custom_attendance_enable || !!flags.custome_attendance_enabled,
  };
}

/** An absence without a half day is none: he is shown, counted and saved as present. */
export const typeOf = ({ type, isForenoon, isAfternoon }: AttendanceRow): string =>
  type === ABSENT && isForenoon === false && isAfternoon === false ? PRESENT : type;

/** What a tap on "Absent" or "Late" makes of a student. */
export function afterTap(row: AttendanceRow, tapped: string): AttendanceRow {
  const type = typeOf(row) === tapped ? PRESENT : tapped;
  return type === ABSENT ? { ...row, type, isForenoon: true, isAfternoon: true } : { ...row, type };
}

/** A box that was never ticked counts as seen once the user has touched the other one. */
export const withHalf = <Row extends AttendanceRow>(
  row: Row,
  half: 'isForenoon' | 'isAfternoon',
  isTicked: boolean,
): Row => ({
  ...row,
  isForenoon: !!row.isForenoon,
  isAfternoon: !!row.isAfternoon,
  [half]: isTicked,
});

export const isAllAbsent = (rows: AttendanceRow[]): boolean =>
  rows.length > 0 && rows.every((row) => typeOf(row) === ABSENT);

export const markAll = (rows: AttendanceRow[], isAbsent: boolean): AttendanceRow[] =>
  rows.map((row) => ({
    ...row,
    type: isAbsent ? ABSENT : PRESENT,
    isForenoon: isAbsent,
    isAfternoon: isAbsent,
  }));

/** How a student is saved. `labelOf` only where the school has labels for what can be marked. */
export function itemOf(
  row: AttendanceRow,
  registerType: string | undefined,
  labelOf?: (type: string) => Id | null,
): object {
  const type = typeOf(row);
  const student = { student_id: row.id };
  const label = labelOf && type === row.type && { attendance_label_id: labelOf(type) };
  if (type === PRESENT) return { ...student, absent: false, ...label };
  const halves = type === ABSENT &&
    registerType !== SUBJECT_WISE && {
      forenoon: !!row.isForenoon,
      afternoon: !!row.isAfternoon,
    };
  return { ...student, reason: row.reason || null, ...halves, ...label };
}
