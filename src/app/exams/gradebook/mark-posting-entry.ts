import { Id } from '../../core/models/model';
import { AssessmentMark, AssessmentStudent, Numeric } from './mark-records';
import { hasOneMark, Mark, MarkRow, MarkSheet, Result, resultOf } from './marks';

/** One mark of one student, in the form that the server takes. */
export interface MarkPostingEntry {
  student_id: Id;
  assessment_id?: Id;
  assessment_type?: string;
  assessment_name?: string;
  marks: Numeric;
  grade: string | null;
  grade_id?: Id | null;
  /** The same twice: older servers read this one. */
  isAbsent: boolean;
  is_absent: boolean;
  result: Result;
  maxmarksExceed?: boolean;
  maxmarks?: Numeric;
}

/** A student's marks are sent whole, also those that did not change or stand in no column. */
export const entriesOf = (
  { student, marks }: MarkRow,
  sheet: MarkSheet,
): (MarkPostingEntry | AssessmentMark)[] => marks.map((mark) => entryOf(mark, student, sheet));

function entryOf(
  mark: Mark,
  student: AssessmentStudent,
  sheet: MarkSheet,
): MarkPostingEntry | AssessmentMark {
  const { column, stored, marks, grade, gradeId, isAbsent } = mark;
  const { assessmentType } = sheet.data.groupBatch;
  const { scoringType } = sheet.exam;
  const isTyped =
    gradeId !== undefined && scoringType !== 'grades' && assessmentType !== 'ActivityAssessment';
  const absence = { isAbsent, is_absent: isAbsent };
  const entry = {
    student_id: student.formerId,
    marks,
    grade,
    grade_id: gradeId,
    ...absence,
    // The school knows none of who was absent, until his mark is another.
    result: stored?.isAbsent && gradeId === undefined ? null : resultOf(mark, sheet),
  };
  if (stored && hasOneMark(sheet.data.groupBatch))
    return {
      ...stored,
      ...entry,
      assessment_id: stored.assessmentId,
      assessment_type: stored.assessmentType,
      ...(isTyped && { maxmarksExceed: false }),
    };
  if (stored && !column) return isAbsent === !!stored.isAbsent ? stored : { ...stored, ...absence };
  const isSkill = assessmentType === 'SkillAssessment';
  return {
    ...entry,
    assessment_id: column?.assessmentId,
    assessment_type: column?.assessmentType,
    assessment_name: column?.label,
    // A skill's marks go out as the text that was typed.
    marks: isSkill && isTyped && scoringType === 'marks' && marks !== null ? `${marks}` : marks,
    maxmarksExceed: false,
    maxmarks: (isSkill && student.assessmentMark?.length ? null : column?.marks?.max) ?? null,
  };
}
