import { assertSuccess } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AttendanceRegisterType, AttendanceType } from '../../attendance';
import { RegisterReply } from '../../attendance.service';
import { inOrder } from '../../student-order';

const { PRESENT, ABSENT } = AttendanceType;
const { SUBJECT_WISE } = AttendanceRegisterType;

/** A student in the register, with the marks on the screen. */
export interface AttendanceRow {
  /** The student's id. */
  id: Id;
  /** The id of the student's record on the server. Present students have none. */
  attendanceId: Id | null;
  name: string;
  admissionNumber?: Id | null;
  rollNumber?: Id | null;
  type: string;
  /** False if the student was present in this half of the day. Null if the server has not sent it. */
  isForenoon: boolean | null;
  isAfternoon: boolean | null;
  reason: string | null;
}

/** The register of a class for a day or a lesson. */
export interface Register {
  rows: AttendanceRow[];
  /** The register can no longer be changed. */
  isLocked: boolean;
  /** Students can be marked late. */
  isCustomAttendanceEnabled: boolean;
}

export function registerOf(reply: RegisterReply, sortBy?: string): Register {
  const { students, is_attendance_locked, ...flags } = assertSuccess(reply);
  const rows = (students ?? []).map(({ attendance, ...student }): AttendanceRow => {
    // A record with both halves false is still an absence. `typeOf` would read it as present, so use null.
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

/** An absent student counts as present if the teacher has unticked both halves of the day. */
export const typeOf = ({ type, isForenoon, isAfternoon }: AttendanceRow): string =>
  type === ABSENT && isForenoon === false && isAfternoon === false ? PRESENT : type;

/** Marks a student as "Absent" or "Late". A second tap on the same button marks them as present. */
export function afterTap(row: AttendanceRow, tapped: string): AttendanceRow {
  const type = typeOf(row) === tapped ? PRESENT : tapped;
  return type === ABSENT ? { ...row, type, isForenoon: true, isAfternoon: true } : { ...row, type };
}

/** Changes a half of the day. If the other half is null, it becomes false, as its checkbox shows. */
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

/** The student's entry in the request. Pass `labelOf` only if the school has labels. */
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
