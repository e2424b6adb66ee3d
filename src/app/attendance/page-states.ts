import { Id } from '../core/models/model';
import { Batch } from '../core/school/batch';
import { AttendanceAction } from './attendance';

/**
 * The pages of attendance expect these states, each with its own field names:
 * `navigateForward('/mark-attendance', { state: { … } satisfies MarkAttendanceState })`
 * A `date` may contain a time.
 */
interface RegisterState {
  batch: Batch;
  date: string;
  /** See `AttendanceRegisterType`. */
  attendanceRegisterType?: string;
}

/** For `/mark-attendance` and `/mark-attendance-report`. */
export interface MarkAttendanceState extends RegisterState {
  /** See `StudentOrder`. */
  sort_by?: string;
  /** The subject and the hour of a lesson. Daily registers have neither. */
  subjectId?: Id;
  subjectName?: string;
  classTimingId?: Id;
}

/** For `/notification-status`. */
export interface NotificationStatusState extends RegisterState {
  subject_id?: Id | null;
  subject_name?: string;
  class_timing_id?: Id;
}

/** For `/subjects-list`, and without `action` for `/report-subjects-list`. */
export interface SubjectsListState extends RegisterState {
  action?: AttendanceAction;
  /** Shows only the lessons of this subject. */
  subject_id?: Id | null;
  sort_by?: string;
}

/** For `/students-list`. The `date` goes back to the server exactly as the server sent it. */
export type AbsenteesState = Pick<RegisterState, 'batch' | 'date'>;

/** For `/subject-absentees-list`. */
export interface SubjectAbsenteesState extends AbsenteesState {
  subjectId: Id;
  classTimingId: Id;
}

/** For `/report-students-list`. */
export interface ReportStudentsListState {
  /** The absentees have just been saved. "Back" opens the list of days, not the form. */
  route?: boolean;
  batch: Batch;
  day: string;
  totalAbsentees?: Id;
}

/** For `/report-subject-students-list`. */
export interface ReportSubjectStudentsListState extends SubjectAbsenteesState {
  /** See `ReportStudentsListState`. */
  route?: boolean;
}
