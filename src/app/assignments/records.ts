import { Page } from '../core/lists/paged-list';
import { dayjs, isDate } from '../core/dates/dates';
import { StoredFile } from '../core/files/attachment-field';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';

/** The records here have the server's field names, because the forms send the values back under these names. */
export interface AssignmentSubject {
  id: Id;
  name: string;
  batch_name?: string;
}

export interface AssignmentStudent {
  id: Id;
  full_name: string;
  admission_no?: string;
  photo_url?: string;
}

export interface AssignmentAttachment extends StoredFile {
  attachment_url: string;
  attachment_type?: string;
}

/** Null: the student has not answered. 0: the teacher has not evaluated the answer. */
export type AnswerStatus = 0 | 'ACCEPTED' | 'REJECTED' | null;

/** Values of `evaluation_type`. Null means neither marks nor a grade. */
export const EVALUATION_TYPE_MARKS = 0;
export const EVALUATION_TYPE_GRADE = 1;

/** A field that the school has added to its assignments. `additional_info` is its value. */
export interface AdditionalDetail {
  id: Id;
  /** "date", "select_box", "radio_button", "text_field" or "text_area". */
  type: string;
  label: string;
  is_mandatory?: boolean;
  options?: string[];
  priority?: number;
  additional_info?: string | null;
}

export interface Assignment {
  id: Id;
  title: string;
  /** HTML. */
  content?: string | null;
  subject?: AssignmentSubject;
  assigned_date?: string | null;
  duedate?: string | null;
  enable_due_date?: boolean;
  late_submission?: boolean;
  schedule_publish?: boolean;
  scheduled_at?: string | null;
  is_published?: boolean | null;
  is_completed?: boolean | null;
  /** True: students answer in the app. False: they hand in their work outside the app. */
  is_online?: boolean | null;
  enable_submission?: boolean;
  submission_status?: string | null;
  enable_comments?: boolean;
  enable_evaluation?: boolean;
  evaluation_type?: number | null;
  maximum_mark?: number | string | null;
  total_answers?: number;
  new_answers?: number | null;
  /** The status of the student's own answer. */
  status?: AnswerStatus;
  attachments?: AssignmentAttachment[] | null;
  assignment_additional_details?: AdditionalDetail[] | null;
  students?: AssignmentStudent[] | null;
  privileges?: string[] | null;
  /** Only the student's own answer. */
  assignment_answers?: { id: Id }[] | null;
}

export interface AssignmentAnswer {
  id: Id;
  assignment_id: Id;
  student?: { full_name: string };
  title?: string;
  /** HTML. */
  content?: string | null;
  attachments?: AssignmentAttachment[] | null;
  status?: AnswerStatus;
  submitted_on?: string | null;
  remarks?: string | null;
  total_marks?: number | string | null;
  grade_awarded?: string | null;
  privileges?: string[] | null;
}

/** What the user may do with assignments in general. */
export interface AssignmentListPrivileges {
  roles?: string[] | null;
  actions?: string[] | null;
}

export type AssignmentListReply = Reply & {
  assignments?: Assignment[] | null;
  per_page?: number;
  privileges?: AssignmentListPrivileges;
  show_reports?: boolean;
};

export const pageOf = ({ assignments, per_page = 1 }: AssignmentListReply): Page<Assignment> => {
  const rows = assignments ?? [];
  return { rows, isLast: rows.length < per_page };
};

export type AssignmentReply = Reply & {
  assignment: Assignment;
  comment_section?: { id: Id } | null;
};

/** The reply after saving an assignment. Some servers misspell `success`. */
export type SaveReply = Reply & {
  sucess?: boolean;
  assignment?: { id: Id; privileges?: string[] };
  errors?: { base?: string[] };
};

/** An entry of the log, for example that a teacher has published an assignment. */
export interface AssignmentLog {
  log_text: string;
  /** With the server's time zone. */
  created_at?: string | null;
}

export interface AssignmentCounts {
  total?: number;
  published?: number;
  completed?: number;
}

/** The numbers for one label of the graph. The server chooses the labels, for example days. */
export interface LabelCounts {
  completed_assignments?: number;
  published_assignments?: number;
}

/** The filters of the list, the log and the reports. "all" has the same effect as no filter. */
export interface AssignmentFilters {
  subject_id?: Id[] | null;
  /** Null means all classes. */
  batch_id?: Id | null;
  submission_type?: string[] | null;
  status?: string[] | null;
  assignment?: Id[] | null;
  date?: { startDate?: string | null; endDate?: string | null } | null;
  student_id?: Id | null;
  employee_id?: Id[] | null;
  /** The number of days until today. If it is missing, `start_date` and `end_date` are the range. */
  date_range?: number | null;
  start_date?: string | null;
  end_date?: string | null;
}

/** True if an employee may see the assignments of all subjects, not only of their own. */
export const seesAll = ({ roles, actions }: AssignmentListPrivileges = {}): boolean =>
  !!roles?.some((role) => role === 'admin' || role === 'assignments_view') &&
  !!actions?.includes('index');

/** True if students can no longer answer, because the due time has passed. */
export const isOverdue = (
  { enable_due_date, duedate, late_submission }: Assignment,
  now = dayjs(),
): boolean =>
  !!enable_due_date && !late_submission && isDate(duedate) && dayjs(duedate).isBefore(now);

/** The state of an assignment, for employees. */
export const stateOf = ({ is_published, is_completed }: Assignment) =>
  !is_published ? 'in_draft' : is_completed ? 'completed' : 'in_progress';

/** How students answer an assignment. Undefined if the server doesn't say it. */
export function typeOf({ submission_status, is_online }: Assignment) {
  if (submission_status === 'no_submission') return 'no_submission';
  return is_online == null ? undefined : is_online ? 'online' : 'offline';
}
