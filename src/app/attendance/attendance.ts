/** How a student was marked, as the server calls it. */
export const AttendanceType = { PRESENT: 'Present', ABSENT: 'Absent', LATE: 'Late' } as const;
export type AttendanceType = (typeof AttendanceType)[keyof typeof AttendanceType];

/** Key of its word; whatever else a school has labels for counts as late. */
export const wordOf = (type: string): string =>
  type === AttendanceType.PRESENT
    ? 'mark_attendance.present'
    : type === AttendanceType.ABSENT
      ? 'mark_attendance.absent'
      : 'mark_attendance.late';

/**
 * Whether a class is marked once a day or in each lesson. The server may know further kinds: they
 * are marked once a day, without half days.
 */
export const AttendanceRegisterType = { SUBJECT_WISE: 'SubjectWise', DAILY: 'Daily' } as const;

/** What the lessons of a day are opened for. */
export enum AttendanceAction {
  MARK_ATTENDANCE,
  NOTIFY,
}
