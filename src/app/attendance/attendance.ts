/** How a student was marked, as the server calls it. */
export const AttendanceType = { PRESENT: 'Present', ABSENT: 'Absent', LATE: 'Late' } as const;
export type AttendanceType = (typeof AttendanceType)[keyof typeof AttendanceType];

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
