import { Page } from '../core/lists/paged-list';
import { dayjs, isDate } from '../core/dates/dates';
import { StoredFile } from '../core/files/attachment-field';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';

/** Records keep the names that the server gives them: forms send the same names back. */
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

/** Null while there is no answer; 0 is an answer that waits for the teacher. */
export type AnswerStatus = 0 | 'ACCEPTED' | 'REJECTED' | null;

/** What answers are evaluated by; null is neither. */
export const EVALUATION_TYPE_MARKS = 0;
export const EVALUATION_TYPE_GRADE = 1;

/** A further field that the school has defined for assignments, and what was entered. */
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
  /** Markup. */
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
  /** Answered in the app; else the teacher evaluates what was handed in elsewhere. */
  is_online?: boolean | null;
  enable_submission?: boolean;
  submission_status?: string | null;
  enable_comments?: boolean;
  enable_evaluation?: boolean;
  evaluation_type?: number | null;
  maximum_mark?: number | string | null;
  total_answers?: number;
  new_answers?: number | null;
  /** Of the user's own answer. */
  status?: AnswerStatus;
  attachments?: AssignmentAttachment[] | null;
  assignment_additional_details?: AdditionalDetail[] | null;
  students?: AssignmentStudent[] | null;
  privileges?: string[] | null;
  /** The user's own. */
  assignment_answers?: { id: Id }[] | null;
}

export interface AssignmentAnswer {
  id: Id;
  assignment_id: Id;
  student?: { full_name: string };
  title?: string;
  /** Markup. */
  content?: string | null;
  attachments?: AssignmentAttachment[] | null;
  status?: AnswerStatus;
  submitted_on?: string | null;
  remarks?: string | null;
  total_marks?: number | string | null;
  grade_awarded?: string | null;
  privileges?: string[] | null;
}

/** What a user may do with assignments in general. */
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

/** The reply to a save; some schools misspell `success`. */
export type SaveReply = Reply & {
  sucess?: boolean;
  assignment?: { id: Id; privileges?: string[] };
  errors?: { base?: string[] };
};

/** Something that was done with an assignment. */
export interface AssignmentLog {
  log_text: string;
  /** With the server's offset. */
  created_at?: string | null;
}

export interface AssignmentCounts {
  total?: number;
  published?: number;
  completed?: number;
}

/** What was done on a day, or in whatever the server has put together under one label. */
export interface LabelCounts {
  completed_assignments?: number;
  published_assignments?: number;
}

/** Narrows lists and logs; "all" narrows nothing. */
export interface AssignmentFilters {
  subject_id?: Id[] | null;
  /** Null is every class. */
  batch_id?: Id | null;
  submission_type?: string[] | null;
  status?: string[] | null;
  assignment?: Id[] | null;
  date?: { startDate?: string | null; endDate?: string | null } | null;
  student_id?: Id | null;
  employee_id?: Id[] | null;
  /** In days until now; else the two days. */
  date_range?: number | null;
  start_date?: string | null;
  end_date?: string | null;
}

/** Whether somebody sees the assignments of all subjects, and the reports. */
export const seesAll = ({ roles, actions }: AssignmentListPrivileges = {}): boolean =>
  !!roles?.some((role) => role === 'admin' || role === 'assignments_view') &&
  !!actions?.includes('index');

/** Whether the due time shuts out answers. */
export const isOverdue = (
  { enable_due_date, duedate, late_submission }: Assignment,
  now = dayjs(),
): boolean =>
  !!enable_due_date && !late_submission && isDate(duedate) && dayjs(duedate).isBefore(now);

/** How far an assignment is, as employees see it. */
export const stateOf = ({ is_published, is_completed }: Assignment) =>
  !is_published ? 'in_draft' : is_completed ? 'completed' : 'in_progress';

/** How it is answered, where the server tells. */
export function typeOf({ submission_status, is_online }: Assignment) {
  if (submission_status === 'no_submission') return 'no_submission';
  return is_online == null ? undefined : is_online ? 'online' : 'offline';
}
