import { Id, Model } from '../../core/models/model';

/** A course in the list of a school year. */
export class Course extends Model {
  declare id: Id;
  declare courseName: string;
  declare batchCount?: number;
  declare activeExamsCount?: number;
}

export class CourseList extends Model {
  declare courses?: Course[] | null;
  declare pagination?: { totalPages?: number } | null;

  constructor(record?: object) {
    super(record, { courses: Course });
  }
}

export type ExamMode =
  | 'subject_exam'
  | 'subject_skill_exam'
  | 'derived_exam'
  | 'subject_attribute_exam'
  | 'activity_exam';

/** An exam in a course's plan, for all classes of the course. */
export class ExamGroup extends Model {
  declare id: Id;
  declare nameWithCode: string;
  declare status?: string;
  declare examMode?: ExamMode;
  declare showInactiveStatus?: boolean;
  /**
   * The first one decides which request loads the group. Without any, the user can't open an active group.
   */
  declare privileges?: string[] | null;
}

export class Term extends Model {
  declare id: Id;
  declare name: string;
  declare assessmentGroups?: ExamGroup[] | null;

  constructor(record?: object) {
    super(record, { assessmentGroups: ExamGroup });
  }
}

export class ExamPlan extends Model {
  declare name?: string;
  declare assessmentTerms?: Term[] | null;

  constructor(record?: object) {
    super(record, { assessmentTerms: Term });
  }
}

/** An active group needs privileges. An inactive group can be disabled by `showInactiveStatus`. */
export const canManage = ({ status, showInactiveStatus, privileges }: ExamGroup): boolean =>
  !(status === 'inactive' && showInactiveStatus === false) && !(status === 'active' && !privileges);

export interface ExamFilter {
  /** The id of a term, or "All". */
  term: Id;
  type: 'All' | 'subject_exam' | 'activity_exam';
  /** Has no effect while `type` is not "subject_exam". */
  subtype: 'All' | ExamMode;
}

export const NO_FILTER: ExamFilter = { term: 'All', type: 'All', subtype: 'All' };

/** Keeps terms without matching exams. "subject_exam" with the subtype "All" matches every exam. */
export function filterTerms(terms: Term[], { term, type, subtype }: ExamFilter): Term[] {
  const mode = type === 'subject_exam' ? subtype : type;
  return terms
    .filter(({ id }) => term === 'All' || id === term)
    .map((planTerm) => ({
      ...planTerm,
      assessmentGroups: planTerm.assessmentGroups?.filter(
        ({ examMode }) => mode === 'All' || examMode === mode,
      ),
    }));
}

/** A subject's exam for one class. */
export class Assessment extends Model {
  declare id: Id;
  declare name: string;
  declare date?: string | null;
  declare maximumMarks?: number | string | null;
  declare passCriteria?: number | string | null;
  declare submissionStatusText?: string;
  declare scoringType?: 'marks' | 'grades' | 'marks_and_grades';
}

export class AssessmentGroupBatch extends Model {
  declare id: Id;
  declare name: string;
  declare assessments?: Assessment[] | null;
  /** For derived exams: one status, or one for each subject, such as "Maths-no_marks_entered". */
  declare derivedExamStatus?: string | string[] | null;
  declare calculationPrivileges?: unknown;

  constructor(record?: object) {
    super(record, { assessments: Assessment });
  }
}

export class AssessmentGroup extends Model {
  declare id: Id;
  declare examMode: ExamMode;
  declare batches?: AssessmentGroupBatch[] | null;

  constructor(record?: object) {
    super(record, { batches: AssessmentGroupBatch });
  }
}

/** The server's modes and states for which the app has texts. */
const TRANSLATED_VALUES = new Set([
  'active',
  'inactive',
  'subject_exam',
  'subject_skill_exam',
  'derived_exam',
  'subject_attribute_exam',
  'activity_exam',
  'calculate_marks',
  'recalculate_marks',
  'calculating_marks',
  'marks_calculated',
  'calculation_failed',
  'marks_not_calculated',
  'scheduled',
  'not_scheduled',
  'no_examgroups_present',
  'no_marks_entered',
  'marks_submitted',
  'marks_not_submitted',
  'marks_submitting',
  'marks_submission_failed',
  'not_calculated',
  'due_passed',
]);

/** The text key for a mode or a state. Unknown values are shown as the server sent them. */
export const wordFor = (value?: string | null): string =>
  value && TRANSLATED_VALUES.has(value) ? `examModeStatus.${value}` : (value ?? '');

/** Splits "Maths-no_marks_entered" at the last "-", because only the subject's name can contain others. */
export function subjectStatus(text: string): { subject: string; status: string } {
  const end = text.lastIndexOf('-');
  return end < 0
    ? { subject: text, status: '' }
    : { subject: text.slice(0, end), status: text.slice(end + 1) };
}

/** The school's format for the date and time of an exam. */
export function datePattern(format?: string, separator?: string): string {
  const parts = { MDY: ['MM', 'DD', 'YYYY'], DMY: ['DD', 'MM', 'YYYY'] }[format ?? ''];
  return `${(parts ?? ['YYYY', 'MM', 'DD']).join(separator === '-' ? '-' : '/')}, h:mm A`;
}
