import { Assessment } from './exam-groups';
import { entriesOf } from './mark-posting-entry';
import { AssessmentData, AssessmentGrade } from './mark-records';
import {
  cleanMark,
  enterMark,
  exceeds,
  finalScore,
  gradeFor,
  isUnsaved,
  Mark,
  markAbsent,
  markAt,
  MarkSheet,
  pickGrade,
  resultOf,
  rowsOf,
  sectionsOf,
} from './marks';

// The school lists its grades from the worst to the best.
const grades = [
  { id: 5, name: 'F' },
  { id: 4, name: 'D', minimum_marks: '40', pass_criteria: 1 },
  { id: 3, name: 'C', minimum_marks: 60, pass_criteria: 1 },
  { id: 2, name: 'B', minimum_marks: 82, pass_criteria: 1 },
];

function sheetOf(exam: Partial<Assessment>, groupBatch: object = {}): MarkSheet {
  const column = {
    assessment_id: 9,
    marks: { max: 50 },
    grade: { items: { grades_details: grades } },
  };
  const mark = { assessment_id: 9, marks: '20.0', grade: 'D', is_absent: false };
  const data = new AssessmentData({
    schema_json: { assessment_marks_attributes: { items: [[column]] } },
    group_batch: {
      assessment_type: 'SubjectAssessment',
      maximum_marks: 50,
      students: [{ id: 1, former_id: 11, full_name: 'Ann', assessment_mark: [mark] }],
      ...groupBatch,
    },
  });
  return { exam: { maximumMarks: '50.0', ...exam } as Assessment, data };
}

it.each([
  ['7,5', '7.5'],
  ['٧٫٥', '7.5'],
  ['12.34', '12.3'],
  ['-4', '4'],
  ['', ''],
])('reads "%s" as %s', (typed, read) => {
  expect(cleanMark(typed)).toBe(read);
});

it.each([
  [50, 'B'],
  [41, 'B'],
  [40.9, 'C'],
  [20, 'D'],
  [19.9, 'F'],
  [0, 'F'],
])('gives %s of 50 marks the grade %s', (marks, name) => {
  const records = grades.map((grade) => new AssessmentGrade(grade));
  expect(gradeFor(marks, 50, records)?.name).toBe(name);
});

describe('entering a mark', () => {
  const graded = sheetOf({ scoringType: 'marks_and_grades' });
  const [saved] = rowsOf(graded.data)[0].marks;

  it.each([
    ['41', { marks: 41, grade: 'B', gradeId: 2 }, 'Pass'],
    ['0', { marks: 0, grade: 'F', gradeId: 5 }, 'Fail'],
    // Above the maximum: the mark stays in the field, but can't be saved.
    ['51', { marks: 51, grade: null, gradeId: null }, null],
    ['', { marks: null, grade: null, gradeId: null }, null],
    // The saved mark again.
    ['20', { marks: '20.0', grade: 'D' }, 'Pass'],
  ])('sets the grade and the result of "%s"', (typed, mark, result) => {
    const entered = enterMark(enterMark(saved, '3', saved, graded), typed, saved, graded);
    expect(entered).toMatchObject(mark);
    expect(resultOf(entered, graded)).toBe(result);
    expect(exceeds(entered, graded)).toBe(typed === '51');
  });

  it.each([
    [{ passCriteria: 20 }, '19', 'Fail'],
    [{ passCriteria: '0' }, '0', 'Pass'],
    [{ passCriteria: '' }, '0', null],
    [{}, '50', null],
  ])('in an exam with %j: "%s" has the result %s', (exam, typed, result) => {
    const sheet = sheetOf({ scoringType: 'marks', ...exam });
    expect(resultOf(enterMark(saved, typed, saved, sheet), sheet)).toBe(result);
  });

  it('above the maximum has no effect if the student is then marked as absent', () => {
    const aboveMaximum = enterMark(saved, '60', saved, graded);
    expect(markAbsent(aboveMaximum, true, saved, graded)).toMatchObject({
      marks: '20.0',
      isAbsent: true,
    });
  });
});

it('recognises unsaved marks by their difference from the saved ones', () => {
  const sheet = sheetOf({ scoringType: 'grades' });
  const [row] = rowsOf(sheet.data);
  const [saved] = row.marks;
  const withMark = (mark: Mark) => ({ ...row, marks: [mark] });
  expect(isUnsaved(row, row)).toBe(false);
  const picked = pickGrade(saved, 'B', sheet);
  expect(picked).toMatchObject({ grade: 'B', gradeId: 2 });
  expect(resultOf(picked, sheet)).toBe('Pass');
  expect(isUnsaved(withMark(picked), row)).toBe(true);
  expect(isUnsaved(withMark(pickGrade(picked, 'D', sheet)), row)).toBe(false);
  expect(isUnsaved(withMark({ ...saved, marks: 20 }), row)).toBe(false);
  expect(isUnsaved(withMark({ ...saved, marks: null }), row)).toBe(true);
});

describe('skills and attributes', () => {
  const stored = (id: number, marks: unknown) => ({ assessment_id: id, marks, is_absent: false });
  const column = (id: number, label: string, max: number) => ({
    assessment_id: id,
    assessment_type: 'Skill',
    label,
    marks: { max },
  });
  const sheetWith = (type: string, marks: object[] | null, groupBatch: object = {}): MarkSheet => ({
    exam: { scoringType: 'marks' } as Assessment,
    data: new AssessmentData({
      schema_json: {
        assessment_marks_attributes: {
          items: [[column(1, 'Content', 5), column(2, 'Timing', 15), null]],
        },
      },
      group_batch: {
        assessment_type: type,
        maximum_marks: 100,
        skill_assessments: [
          { subject_skills: { name: 'Content', assessment_id: 1, sub_skills: null } },
          { subject_skills: { name: 'Time', sub_skills: [{ name: 'Timing', assessment_id: 2 }] } },
        ],
        assessment_attribute_profile: {
          formula: 'average',
          assessment_attributes: [
            { name: 'Content', maximum_marks: '5' },
            { name: 'Timing', maximum_marks: 15 },
          ],
        },
        ...groupBatch,
        students: [null, { id: 1, former_id: 11, assessment_mark: marks }],
      },
    }),
  });

  it('are all sent, including marks without a column', () => {
    const sheet = sheetWith('SkillAssessment', [stored(7, 3), stored(2, '4.0')]);
    const [row] = rowsOf(sheet.data);
    const marks = row.marks.map((mark) =>
      mark.column?.assessmentId === 1 ? enterMark(mark, '2.5', mark, sheet) : mark,
    );
    const common = {
      student_id: 11,
      assessment_type: 'Skill',
      grade: null,
      isAbsent: false,
      is_absent: false,
      result: null,
      maxmarksExceed: false,
      maxmarks: null,
    };
    expect(JSON.parse(JSON.stringify(entriesOf({ ...row, marks }, sheet)))).toEqual([
      { assessmentId: 7, marks: 3, isAbsent: false },
      { ...common, assessment_id: 2, assessment_name: 'Timing', marks: '4.0' },
      { ...common, assessment_id: 1, assessment_name: 'Content', marks: '2.5', grade_id: null },
    ]);
  });

  it.each([
    ['sum', [stored(1, 5), stored(2, '5')], 50],
    ['average', [stored(1, 5), stored(2, '5')], 66.67],
    ['bestof', [stored(1, 5), stored(2, '5')], 100],
    // Missing marks count as 0.
    ['average', [stored(1, 2)], 20],
    ['average', null, 0],
  ])('have a total score by the formula "%s"', (formula, marks, score) => {
    const sheet = sheetWith('AttributeAssessment', marks);
    const { groupBatch } = sheet.data;
    Object.assign(groupBatch.assessmentAttributeProfile!, { formula });
    expect(finalScore(rowsOf(sheet.data)[0], groupBatch)).toBeCloseTo(score);
  });
});

it.each([
  { students: null },
  { students: [null, {}, { id: 1, assessment_mark: [null, {}] }] },
  { grade_set_details: { grades_details: null }, assessment_attribute_profile: null },
  { skill_assessments: [null, {}, { subject_skills: null }], assessment_type: 'SkillAssessment' },
  {
    assessment_attribute_profile: { assessment_attributes: [null, {}] },
    assessment_type: 'AttributeAssessment',
  },
])('reads records with missing parts: %j', (groupBatch) => {
  const sheet = sheetOf({}, groupBatch);
  const sections = sectionsOf(sheet.data);
  for (const row of rowsOf(sheet.data)) {
    for (const line of sections.flatMap(({ lines }) => lines)) markAt(row, line);
    entriesOf(row, sheet);
    finalScore(row, sheet.data.groupBatch);
  }
  expect(rowsOf(sheet.data).every(({ student }) => student)).toBe(true);
});
