import { Id } from '../../core/models/model';
import { AssessmentMark, AssessmentStudent, Numeric } from './mark-records';
import { hasOneMark, Mark, MarkRow, MarkSheet, Result, resultOf } from './marks';

/** A student's mark in the server's format. */
export interface MarkPostingEntry {
  student_id: Id;
  assessment_id?: Id;
  assessment_type?: string;
  assessment_name?: string;
  marks: Numeric;
  grade: string | null;
  grade_id?: Id | null;
  /** Always the same as `is_absent`, which the server reads. */
  isAbsent: boolean;
  is_absent: boolean;
  result: Result;
  maxmarksExceed?: boolean;
  maxmarks?: Numeric;
}

/** All marks of the student, because the server also expects unchanged ones and those without a column. */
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
    // A student who was absent has no result until the mark changes.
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
    // The marks of a skill are sent as the text that the teacher typed.
    marks: isSkill && isTyped && scoringType === 'marks' && marks !== null ? `${marks}` : marks,
    maxmarksExceed: false,
    maxmarks: (isSkill && student.assessmentMark?.length ? null : column?.marks?.max) ?? null,
  };
}
