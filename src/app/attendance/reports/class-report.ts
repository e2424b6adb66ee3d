import { Id } from '../../core/models/model';
import { AttendanceType } from '../attendance';
import { RegisteredStudent } from '../attendance.service';

export interface ReportRow {
  id: Id;
  name: string;
  number?: string | null;
  type: string;
  reason?: string | null;
}

/** Only absent and late students have a record. A record without a label is an absence. */
export const rowsOf = (students: RegisteredStudent[], order?: string): ReportRow[] =>
  students.map(({ id, full_name, roll_number, admission_no, attendance }) => ({
    id,
    name: full_name,
    number: order === 'RollNo' ? roll_number : admission_no,
    type: attendance
      ? (attendance.attendance_label?.attendance_type ?? AttendanceType.ABSENT)
      : AttendanceType.PRESENT,
    reason: attendance?.reason,
  }));

export type Chip = 'all' | 'present' | 'absentees' | 'late';

/** The type of mark that a chip shows. */
export const TYPES: Record<Exclude<Chip, 'all'>, AttendanceType> = {
  present: AttendanceType.PRESENT,
  absentees: AttendanceType.ABSENT,
  late: AttendanceType.LATE,
};

export const shownBy = (chip: Chip, rows: ReportRow[]): ReportRow[] =>
  chip === 'all' ? rows : rows.filter(({ type }) => type === TYPES[chip]);
