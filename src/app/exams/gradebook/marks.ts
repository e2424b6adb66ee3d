import { isSet } from '../../core/http/reply';
import { Id } from '../../core/models/model';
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

/** An assessment of a batch, as the exam group names it and as its marks were loaded. */
export interface MarkSheet {
  exam: Assessment;
  data: AssessmentData;
}

export type Result = 'Pass' | 'Fail' | null;

/** One mark of one student, in the form that the server takes. It is sent whole. */
export interface MarkPostingEntry {
  student_id: Id;
  assessment_id: Id;
  assessment_type?: string;
  assessment_name?: string;
  marks: Numeric;
  grade: string | null;
  /** Missing in stored marks until a grade is picked. */
  grade_id?: Id | null;
  /** The same twice: older servers read this one. */
  isAbsent: boolean;
  is_absent: boolean;
  result?: Result;
  /** What was typed lies above the maximum; it can't be saved. */
  maxmarksExceed?: boolean;
  maxmarks?: Numeric;
}

/** A student with his marks. It is never changed: each edit makes a new one. */
export interface MarkRow {
  student: AssessmentStudent;
  entries: MarkPostingEntry[];
}

/** Lines with a mark each, below a heading. */
export interface MarkSection {
  /** The skill's; attributes have none. */
  name?: string;
  lines: { name: string; maximum?: Numeric; assessmentId?: Id }[];
}

export function numberOf(value: Numeric): number | undefined {
  const number = value == null || value === '' ? NaN : Number(value);
  return Number.isNaN(number) ? undefined : number;
}

/** What may stand in a field for marks: digits, and one of them behind the point. */
export function cleanMark(text: string): string {
  const [whole, ...rest] = withLatinDigits(text)
    .replace(/[,٫]/g, '.')
    .replace(/[^\d.]/g, '')
    .split('.');
  return rest.length ? `${whole}.${rest.join('').slice(0, 1)}` : whole;
}

const isSame = (one?: Id, other?: Id) => String(one) === String(other);

// What is shown and sent

export function rowsOf(sheet: MarkSheet): MarkRow[] {
  const { students = [] } = sheet.data.groupBatch;
  return students.map((student) => ({ student, entries: entriesOf(student, sheet) }));
}

function entriesOf(student: AssessmentStudent, sheet: MarkSheet): MarkPostingEntry[] {
  const { columns, groupBatch } = sheet.data;
  const stored = student.assessmentMark ?? [];
  if (!stored.length) return columns.map((column) => blankEntry(student, column));
  switch (groupBatch.assessmentType) {
    case 'SkillAssessment':
      return entriesIn(skillColumns(sheet.data), student, stored);
    case 'AttributeAssessment':
      return entriesIn(columns, student, stored);
    default:
      return stored.map((mark) => ({
        ...mark,
        student_id: student.formerId,
        assessment_id: mark.assessmentId,
        assessment_type: mark.assessmentType,
        marks: mark.marks,
        grade: mark.grade ?? null,
        ...absence(mark),
        result: resultOf(mark, sheet),
      }));
  }
}

type Column = Partial<AssessmentSchemaItem>;

const blankEntry = (
  { formerId }: AssessmentStudent,
  { assessmentId, assessmentType, label, marks }: Column,
): MarkPostingEntry => ({
  student_id: formerId,
  assessment_id: assessmentId!,
  assessment_type: assessmentType,
  assessment_name: label,
  marks: null,
  grade: null,
  grade_id: null,
  isAbsent: false,
  is_absent: false,
  result: null,
  maxmarksExceed: false,
  maxmarks: marks?.max ?? null,
});

const absence = ({ isAbsent }: AssessmentMark) => ({
  isAbsent: !!isAbsent,
  is_absent: !!isAbsent,
});

/** Each skill has one, also those that the server names no column for. */
const skillColumns = ({ columns, groupBatch }: AssessmentData): Column[] =>
  sectionsOf(groupBatch)
    .flatMap(({ lines }) => lines)
    .map(({ assessmentId }) => ({
      ...columns.find((column) => isSame(column.assessmentId, assessmentId)),
      assessmentId,
      marks: null,
    }));

/** Stored marks keep their places, also those that belong to no column; columns without one follow. */
function entriesIn(
  columns: Column[],
  student: AssessmentStudent,
  stored: AssessmentMark[],
): MarkPostingEntry[] {
  const entries = stored.slice() as (AssessmentMark | MarkPostingEntry)[];
  for (const column of columns) {
    const blank = blankEntry(student, column);
    const at = stored.findIndex((mark) => isSame(mark.assessmentId, column.assessmentId));
    if (at < 0) entries.push(blank);
    else {
      const { marks, grade = null } = stored[at];
      entries[at] = { ...blank, marks, grade, grade_id: undefined, ...absence(stored[at]) };
    }
  }
  return entries as MarkPostingEntry[];
}

/** The skills with their parts, or the attributes. A skill without parts is its own one. */
export function sectionsOf({
  assessmentType,
  skillAssessments,
  assessmentAttributeProfile,
}: GroupBatch): MarkSection[] {
  if (assessmentType === 'SkillAssessment')
    return (skillAssessments ?? []).map(({ subjectSkills: skill }) => ({
      name: skill.name,
      lines: (skill.subSkills?.length ? skill.subSkills : [skill]).map(
        ({ name, maximumMarks, assessmentId }) => ({ name, maximum: maximumMarks, assessmentId }),
      ),
    }));
  if (assessmentType !== 'AttributeAssessment') return [];
  const attributes = assessmentAttributeProfile?.assessmentAttributes ?? [];
  return [{ lines: attributes.map(({ name, maximumMarks }) => ({ name, maximum: maximumMarks })) }];
}

/** Where the mark of a line stands among the student's; -1 where the server knows no column for it. */
export const entryAt = (
  { entries }: MarkRow,
  { name, assessmentId }: MarkSection['lines'][number],
): number =>
  entries.findIndex((entry) =>
    assessmentId === undefined
      ? entry.assessment_name === name
      : isSame(entry.assessment_id, assessmentId),
  );

/** "Sofia Andersson (3)": the roll number, or the admission number at schools that do without. */
export function numberOfStudent(
  { rollNumber, admissionNo }: AssessmentStudent,
  { rollNoEnabled }: AssessmentData,
): string {
  const number = String(rollNoEnabled) === '1' ? rollNumber : admissionNo;
  return number ? `(${number})` : '';
}

/** Skills and attributes know only students who are absent from all of it. */
export const isAbsent = ({ entries }: MarkRow): boolean => entries.some((entry) => entry.isAbsent);

/** "45 (B)" */
export function markText(
  { marks, grade }: { marks?: Numeric; grade?: string | null },
  scoringType: Assessment['scoringType'],
): string {
  if (scoringType === 'grades') return grade ?? '';
  const text = String(marks ?? '');
  return text && grade && scoringType !== 'marks' ? `${text} (${grade})` : text;
}

// How marks are judged

export const gradesOf = ({ data }: MarkSheet): AssessmentGrade[] =>
  data.columns[0]?.grade?.items?.gradesDetails ?? [];

/** The best grade whose minimum is reached; who reaches none gets the last one that has no minimum. */
export function gradeFor(
  marks: number,
  maximum: number,
  grades: AssessmentGrade[],
): AssessmentGrade | undefined {
  // 8.2 of 10 are 81.99999999999999 % to a computer.
  const percentage = Number(((marks * 100) / maximum).toFixed(6));
  const minimum = (grade: AssessmentGrade) => numberOf(grade.minimumMarks) ?? 0;
  const [best] = grades
    .filter((grade) => minimum(grade) && percentage >= minimum(grade))
    .sort((a, b) => minimum(b) - minimum(a));
  return best ?? grades.findLast((grade) => !minimum(grade));
}

const resultOfGrade = (grade?: AssessmentGrade): Result =>
  isSet(grade?.passCriteria) ? 'Pass' : 'Fail';

function resultOfMarks(marks: number, { exam, data }: MarkSheet): Result {
  const needed = numberOf(exam.passCriteria) ?? numberOf(data.groupBatch.passCriteria);
  if (needed === undefined) return null;
  return marks >= needed ? 'Pass' : 'Fail';
}

/** Of a stored mark. */
function resultOf({ marks, grade, isAbsent }: AssessmentMark, sheet: MarkSheet): Result {
  if (isAbsent) return null;
  const { assessmentType, gradeSetDetails } = sheet.data.groupBatch;
  if (assessmentType === 'SubjectAssessment' && sheet.exam.scoringType === 'marks') {
    const number = numberOf(marks);
    return number === undefined ? null : resultOfMarks(number, sheet);
  }
  const known = gradeSetDetails?.gradesDetails?.find(({ name }) => name === grade);
  return known ? resultOfGrade(known) : null;
}

/** The most that an entry may have. Activities have no limit. */
export function limitOf(entry: MarkPostingEntry, { exam, data }: MarkSheet): number | undefined {
  const { assessmentType, maximumMarks, assessmentAttributeProfile } = data.groupBatch;
  switch (assessmentType) {
    case 'SubjectAssessment':
      return numberOf(exam.maximumMarks) ?? numberOf(maximumMarks);
    case 'AttributeAssessment':
      return numberOf(
        assessmentAttributeProfile?.assessmentAttributes?.find(
          ({ name }) => name === entry.assessment_name,
        )?.maximumMarks,
      );
    case 'SkillAssessment':
      return numberOf(
        data.columns.find(({ assessmentId }) => isSame(assessmentId, entry.assessment_id))?.marks
          ?.max,
      );
    default:
      return undefined;
  }
}

export function exceeds(entry: MarkPostingEntry, sheet: MarkSheet): boolean {
  return (
    !!entry.maxmarksExceed || (numberOf(entry.marks) ?? 0) > (limitOf(entry, sheet) ?? Infinity)
  );
}

/** What all attributes together are worth. Marks above their maximum don't count. */
export function finalScore(
  marks: { name?: string; marks?: Numeric }[],
  { assessmentAttributeProfile, maximumMarks }: GroupBatch,
): number | undefined {
  const { assessmentAttributes = [], formula } = assessmentAttributeProfile ?? {};
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
  const counted = marks.flatMap((mark) => {
    const attribute = assessmentAttributes.find(({ name }) => name === mark.name);
    const maximum = numberOf(attribute?.maximumMarks);
    const value = numberOf(mark.marks) ?? 0;
    return maximum ? { value: value > maximum ? 0 : value, maximum } : [];
  });
  const shares = counted.map(({ value, maximum }) => value / maximum);
  const all = sum(assessmentAttributes.map((one) => numberOf(one.maximumMarks) ?? 0));
  const share =
    formula === 'sum'
      ? sum(counted.map(({ value }) => value)) / all
      : formula === 'average'
        ? sum(shares) / shares.length
        : formula === 'bestof'
          ? Math.max(...shares)
          : 0;
  const score = share * (numberOf(maximumMarks) ?? NaN);
  return Number.isFinite(score) ? score : undefined;
}

// What the teacher does

/** `saved` is the same entry as the school has it. */
export function enterMark(
  entry: MarkPostingEntry,
  typed: string,
  saved: MarkPostingEntry,
  sheet: MarkSheet,
): MarkPostingEntry {
  const { assessmentType } = sheet.data.groupBatch;
  const { scoringType } = sheet.exam;
  const marks = numberOf(cleanMark(typed));
  if (assessmentType === 'ActivityAssessment') return { ...entry, marks: marks ?? null };

  const bare = { ...entry, grade: null, grade_id: null, result: null, maxmarksExceed: false };
  if (marks === undefined) return { ...bare, marks: null };
  if (marks === numberOf(saved.marks)) return withSavedMark(entry, saved);
  const maximum = limitOf(entry, sheet);
  if (marks > (maximum ?? Infinity)) return { ...bare, marks, maxmarksExceed: true };

  const isSubject = assessmentType === 'SubjectAssessment';
  if (scoringType !== 'marks_and_grades')
    return isSubject
      ? { ...bare, marks, result: resultOfMarks(marks, sheet) }
      : // Servers know these marks as texts.
        { ...bare, marks: assessmentType === 'SkillAssessment' ? String(marks) : marks };
  if (!maximum) return { ...bare, marks };
  const grade = gradeFor(marks, maximum, gradesOf(sheet));
  return {
    ...bare,
    marks,
    grade: grade?.name ?? null,
    grade_id: grade?.id ?? null,
    result: isSubject ? resultOfGrade(grade) : null,
  };
}

const withSavedMark = (entry: MarkPostingEntry, saved: MarkPostingEntry): MarkPostingEntry => ({
  ...entry,
  marks: saved.marks,
  grade: saved.grade,
  grade_id: saved.grade_id,
  result: saved.result,
  maxmarksExceed: false,
});

/** Without a name, the entry has no grade. */
export function pickGrade(
  entry: MarkPostingEntry,
  picked: string | null,
  sheet: MarkSheet,
): MarkPostingEntry {
  const grade = gradesOf(sheet).find(({ name }) => name === picked);
  const isJudged = sheet.data.groupBatch.assessmentType !== 'SkillAssessment';
  return {
    ...entry,
    grade: grade?.name ?? null,
    grade_id: grade?.id ?? null,
    result: grade && isJudged ? resultOfGrade(grade) : null,
  };
}

/** Marks stay, also those of the absent. One that can't be saved gives way: its field is shut from now on. */
export const markAbsent = (
  entry: MarkPostingEntry,
  absent: boolean,
  saved: MarkPostingEntry,
): MarkPostingEntry => ({
  ...(entry.maxmarksExceed ? withSavedMark(entry, saved) : entry),
  isAbsent: absent,
  is_absent: absent,
});

export const isUnsaved = (row: MarkRow, saved: MarkRow): boolean =>
  row.entries.some((entry, at) => {
    const old = saved.entries[at];
    return (
      !!entry.maxmarksExceed ||
      numberOf(entry.marks) !== numberOf(old.marks) ||
      (entry.grade || null) !== (old.grade || null) ||
      !!entry.isAbsent !== !!old.isAbsent
    );
  });
