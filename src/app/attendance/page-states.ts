import { Id } from '../core/models/model';
import { Batch } from '../core/school/batch';
import { AttendanceAction } from './attendance';

/**
 * What the pages of attendance are opened with, under the names by which each reads it:
 * `navigateForward('/mark-attendance', { state: { … } satisfies MarkAttendanceState })`
 * A `date` is a day, or a moment on it.
 */
interface Register {
  batch: Batch;
  date: string;
  /** See `AttendanceRegisterType`. */
  attendanceRegisterType?: string;
}

/** `/mark-attendance`, and the report that it leads to, `/mark-attendance-report`. */
export interface MarkAttendanceState extends Register {
  /** See `StudentOrder`. */
  sort_by?: string;
  /** Of a lesson; a daily register has none. */
  subjectId?: Id;
  subjectName?: string;
  classTimingId?: Id;
}

/** `/notification-status` */
export interface NotificationStatusState extends Register {
  subject_id?: Id | null;
  subject_name?: string;
  class_timing_id?: Id;
}

/** `/subjects-list`, the lessons of a day, and `/report-subjects-list` without an action. */
export interface SubjectsListState extends Register {
  action?: AttendanceAction;
  /** Only the lessons of this subject. */
  subject_id?: Id | null;
  sort_by?: string;
}

/** `/students-list`; the `date` is the server's own text. */
export type AbsenteesState = Pick<Register, 'batch' | 'date'>;

/** `/subject-absentees-list` */
export interface SubjectAbsenteesState extends AbsenteesState {
  subjectId: Id;
  classTimingId: Id;
}

/** `/report-students-list` */
export interface ReportStudentsListState {
  /** The absentees have just been saved: the way back leads to the days of the class. */
  route?: boolean;
  batch: Batch;
  day: string;
  totalAbsentees?: Id;
}

/** `/report-subject-students-list` */
export interface ReportSubjectStudentsListState extends SubjectAbsenteesState {
  /** See `ReportStudentsListState`. */
  route?: boolean;
}
