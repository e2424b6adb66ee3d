import { isSet } from '../../core/http/reply';
import { Id, sameId } from '../../core/models/model';
import { withLatinDigits } from '../../core/texts/digits';
import { Assessment } from './exam-groups';
import {
  AssessmentData,
  AssessmentGrade,
  AssessmentMark,
  AssessmentSchemaItem,
  AssessmentStudent,
  GroupBatch,
  Numeric,
} from './mark-records';

/** An assessment of a class: `exam` is its entry in the exam group, and `data` contains the marks. */
export interface MarkSheet {
  exam: Assessment;
  data: AssessmentData;
}

/** A student's mark. Immutable: each edit creates a new one. */
export interface Mark {
  /** Stored marks may have no column. */
  column?: Partial<AssessmentSchemaItem>;
  /** The server's record from when the marks were loaded. */
  stored?: AssessmentMark;
  marks: Numeric;
  grade: string | null;
  /** Undefined until the mark is edited, because the server sends no id with stored grades. */
  gradeId?: Id | null;
  isAbsent: boolean;
}

export interface MarkRow {
  student: AssessmentStudent;
  marks: Mark[];
  /** For a saved row: the last save got no reply, so the server may have other marks than these. */
  isUnconfirmed?: boolean;
}

/** A heading and its lines. Each line has a mark. */
export interface MarkSection {
  /** The name of the skill. Attributes have no heading. */
  name?: string;
  lines: { name: string; maximum?: Numeric; assessmentId?: Id }[];
}

export type Result = 'Pass' | 'Fail' | null;

export function numberOf(value: Numeric): number | undefined {
  const number = value == null || value === '' ? NaN : Number(value);
  return Number.isNaN(number) ? undefined : number;
}

/** Keeps only digits and a point, with one digit after the point. */
export function cleanMark(text: string): string {
  const [whole, ...rest] = withLatinDigits(text)
    .replace(/[,٫]/g, '.')
    .replace(/[^\d.]/g, '')
    .split('.');
  return rest.length ? `${whole}.${rest.join('').slice(0, 1)}` : whole;
}

// Display

/** Subjects and activities have one mark. Other assessments have one for each skill or attribute. */
export const hasOneMark = ({ assessmentType }: GroupBatch): boolean =>
  assessmentType !== 'SkillAssessment' && assessmentType !== 'AttributeAssessment';

export const rowsOf = ({ groupBatch, columns }: AssessmentData): MarkRow[] => {
  const skills = sectionsOf({ groupBatch, columns })
    .flatMap(({ lines }) => lines)
    // The server has no column for some skills.
    .map((line) => columnOf(columns, line.assessmentId) ?? { assessmentId: line.assessmentId });
  return (groupBatch.students ?? []).map((student) => {
    const stored = student.assessmentMark ?? [];
    const hasSkillMarks = groupBatch.assessmentType === 'SkillAssessment' && stored.length > 0;
    return { student, marks: marksIn(hasSkillMarks ? skills : columns, stored, groupBatch) };
  });
};

const columnOf = (columns: AssessmentSchemaItem[], id?: Id) =>
  columns.find(({ assessmentId }) => sameId(assessmentId, id));

/** Stored marks keep their order, even without a column. Empty marks for the other columns follow. */
function marksIn(
  columns: Partial<AssessmentSchemaItem>[],
  stored: AssessmentMark[],
  groupBatch: GroupBatch,
): Mark[] {
  const unusedColumns = [...columns];
  const marks = stored.map((mark): Mark => {
    const at = unusedColumns.findIndex(({ assessmentId }) =>
      sameId(assessmentId, mark.assessmentId),
    );
    const [column] = at < 0 ? [] : unusedColumns.splice(at, 1);
    const { marks, grade = null, isAbsent } = mark;
    return { column, stored: mark, marks, grade, isAbsent: !!isAbsent };
  });
  if (marks.length && hasOneMark(groupBatch)) return marks;
  const emptyMark = { marks: null, grade: null, gradeId: null, isAbsent: false };
  return [...marks, ...unusedColumns.map((column) => ({ column, ...emptyMark }))];
}

/** The skills with their sub-skills, or the attributes. A skill without sub-skills is its own line. */
export function sectionsOf({
  groupBatch,
  columns,
}: Pick<AssessmentData, 'groupBatch' | 'columns'>): MarkSection[] {
  const { assessmentType, skillAssessments, assessmentAttributeProfile } = groupBatch;
  if (assessmentType === 'SkillAssessment')
    return (skillAssessments ?? []).map(({ subjectSkills: skill }) => ({
      name: skill.name,
      lines: (skill.subSkills?.length ? skill.subSkills : [skill]).map(
        ({ name, maximumMarks, assessmentId }) => ({ name, maximum: maximumMarks, assessmentId }),
      ),
    }));
  if (assessmentType !== 'AttributeAssessment') return [];
  const lines = (assessmentAttributeProfile?.assessmentAttributes ?? []).map(
    ({ name, maximumMarks }) => ({
      name,
      maximum: maximumMarks,
      assessmentId: columns.find(({ label }) => label === name)?.assessmentId,
    }),
  );
  return [{ lines }];
}

/** The index of the line's mark in the student's marks, or -1 if the server has no column for it. */
export const markAt = (
  { marks }: MarkRow,
  { assessmentId }: MarkSection['lines'][number],
): number => marks.findIndex(({ column }) => sameId(column?.assessmentId, assessmentId));

/** The "(3)" in "Sofia Andersson (3)". Schools without roll numbers use the admission number. */
export function numberOfStudent(
  { rollNumber, admissionNo }: AssessmentStudent,
  { rollNoEnabled }: AssessmentData,
): string {
  const number = String(rollNoEnabled) === '1' ? rollNumber : admissionNo;
  return number ? `(${number})` : '';
}

/** With skills and attributes, a student is absent from all of them or from none. */
export const isAbsent = ({ marks }: MarkRow): boolean => marks.some((mark) => mark.isAbsent);

/** "45 (B)" */
export function markText({ marks, grade }: Mark, scoringType: Assessment['scoringType']): string {
  if (scoringType === 'grades') return grade ?? '';
  const text = String(marks ?? '');
  return text && grade && scoringType !== 'marks' ? `${text} (${grade})` : text;
}

// Grades and results

export const gradesOf = ({ data }: MarkSheet): AssessmentGrade[] =>
  data.columns[0]?.grade?.items?.gradesDetails ?? [];

/** The best grade whose minimum is reached. If there is none, the last grade without a minimum. */
export function gradeFor(
  marks: number,
  maximum: number,
  grades: AssessmentGrade[],
): AssessmentGrade | undefined {
  // Rounded, because 8.2 of 10 would give 81.99999999999999 %.
  const percentage = Number(((marks * 100) / maximum).toFixed(6));
  const minimum = (grade: AssessmentGrade) => numberOf(grade.minimumMarks) ?? 0;
  const [best] = grades
    .filter((grade) => minimum(grade) && percentage >= minimum(grade))
    .sort((a, b) => minimum(b) - minimum(a));
  return best ?? grades.findLast((grade) => !minimum(grade));
}

/** The highest possible mark. Activities have no limit. */
export function limitOf({ column }: Mark, { exam, data }: MarkSheet): number | undefined {
  const { assessmentType, maximumMarks, assessmentAttributeProfile } = data.groupBatch;
  switch (assessmentType) {
    case 'SubjectAssessment':
      return numberOf(exam.maximumMarks) ?? numberOf(maximumMarks);
    case 'AttributeAssessment':
      return numberOf(
        assessmentAttributeProfile?.assessmentAttributes?.find(({ name }) => name === column?.label)
          ?.maximumMarks,
      );
    case 'SkillAssessment':
      return numberOf(column?.marks?.max);
    default:
      return undefined;
  }
}

export const exceeds = (mark: Mark, sheet: MarkSheet): boolean =>
  (numberOf(mark.marks) ?? 0) > (limitOf(mark, sheet) ?? Infinity);

/** Skills and attributes have no results. */
export function resultOf(mark: Mark, sheet: MarkSheet): Result {
  const { exam, data } = sheet;
  const { assessmentType, gradeSetDetails, passCriteria } = data.groupBatch;
  const isSubject = assessmentType === 'SubjectAssessment';
  if (!hasOneMark(data.groupBatch) || exceeds(mark, sheet)) return null;
  const marks = numberOf(mark.marks);
  if (isSubject && exam.scoringType === 'marks') {
    const needed = numberOf(exam.passCriteria) ?? numberOf(passCriteria);
    if (marks === undefined || needed === undefined) return null;
    return marks >= needed ? 'Pass' : 'Fail';
  }
  if (mark.grade) {
    const allGrades = [...(gradeSetDetails?.gradesDetails ?? []), ...gradesOf(sheet)];
    const grade = allGrades.find(({ name }) => name === mark.grade);
    return grade ? (isSet(grade.passCriteria) ? 'Pass' : 'Fail') : null;
  }
  // Entered marks that reach no grade are a fail. Stored marks without a grade have no result.
  const missesGrade = isSubject && exam.scoringType === 'marks_and_grades' && mark.gradeId === null;
  return missesGrade && marks !== undefined && limitOf(mark, sheet) ? 'Fail' : null;
}

/** The total score of all attributes. Missing marks, and marks above their maximum, count as 0. */
export function finalScore(
  { marks }: MarkRow,
  { assessmentAttributeProfile, maximumMarks }: GroupBatch,
): number | undefined {
  const { assessmentAttributes, formula } = assessmentAttributeProfile ?? {};
  const attributes = (assessmentAttributes ?? []).flatMap((attribute) => {
    const maximum = numberOf(attribute.maximumMarks);
    const mark = marks.find(
      ({ column, stored }) => (column?.label ?? stored?.name) === attribute.name,
    );
    const value = numberOf(mark?.marks) ?? 0;
    return maximum ? { value: value > maximum ? 0 : value, maximum } : [];
  });
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
  const shares = attributes.map(({ value, maximum }) => value / maximum);
  const share =
    formula === 'sum'
      ? sum(attributes.map(({ value }) => value)) / sum(attributes.map(({ maximum }) => maximum))
      : formula === 'average'
        ? sum(shares) / shares.length
        : formula === 'bestof'
          ? Math.max(...shares)
          : 0;
  const score = share * (numberOf(maximumMarks) ?? NaN);
  return Number.isFinite(score) ? score : undefined;
}

// Editing

/** Also sets the grade. For activities, the teacher chooses it. `saved` is the mark on the server. */
export function enterMark(mark: Mark, typed: string, saved: Mark, sheet: MarkSheet): Mark {
  const marks = numberOf(cleanMark(typed));
  if (sheet.data.groupBatch.assessmentType === 'ActivityAssessment')
    return { ...mark, marks: marks ?? null };
  if (marks === numberOf(saved.marks)) return { ...saved, isAbsent: mark.isAbsent };
  const entered = { ...mark, marks: marks ?? null, grade: null, gradeId: null };
  const maximum = limitOf(mark, sheet);
  const isGraded = sheet.exam.scoringType === 'marks_and_grades' && !exceeds(entered, sheet);
  if (marks === undefined || !maximum || !isGraded) return entered;
  const grade = gradeFor(marks, maximum, gradesOf(sheet));
  return { ...entered, grade: grade?.name ?? null, gradeId: grade?.id ?? null };
}

/** An empty name removes the grade. */
export function pickGrade(mark: Mark, picked: string | null, sheet: MarkSheet): Mark {
  const grade = gradesOf(sheet).find(({ name }) => name === picked);
  return { ...mark, grade: grade?.name ?? null, gradeId: grade?.id ?? null };
}

/**
 * An absent student keeps the marks. A mark above the maximum is reset, because its field is now disabled.
 */
export const markAbsent = (mark: Mark, absent: boolean, saved: Mark, sheet: MarkSheet): Mark => ({
  ...(exceeds(mark, sheet) ? saved : mark),
  isAbsent: absent,
});

/**
 * Whether the teacher must be asked before the row's marks are lost. When the teacher discards them, the row
 * becomes `saved` itself.
 */
export const isUnsaved = (row: MarkRow, saved: MarkRow): boolean =>
  row !== saved &&
  (!!saved.isUnconfirmed ||
    row.marks.some((mark, at) => {
      const old = saved.marks[at];
      return (
        numberOf(mark.marks) !== numberOf(old.marks) ||
        (mark.grade || null) !== (old.grade || null) ||
        mark.isAbsent !== old.isAbsent
      );
    }));
