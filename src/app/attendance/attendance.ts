/** The server's names for the types of marks. */
export const AttendanceType = { PRESENT: 'Present', ABSENT: 'Absent', LATE: 'Late' } as const;
export type AttendanceType = (typeof AttendanceType)[keyof typeof AttendanceType];

/** The text key of a type. Types that a school has added count as late. */
export const wordOf = (type: string): string =>
  type === AttendanceType.PRESENT
    ? 'mark_attendance.present'
    : type === AttendanceType.ABSENT
      ? 'mark_attendance.absent'
      : 'mark_attendance.late';

/**
 * A class has a register for each lesson or for each day. The server may send other types: these are
 * marked once a day, without half days.
 */
export const AttendanceRegisterType = { SUBJECT_WISE: 'SubjectWise', DAILY: 'Daily' } as const;

/** What the user wants to do with the lessons of a day. */
export enum AttendanceAction {
  MARK_ATTENDANCE,
  NOTIFY,
}
