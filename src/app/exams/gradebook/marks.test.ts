import { Assessment } from './exam-groups';
import { AssessmentData, AssessmentGrade } from './mark-records';
import {
  cleanMark,
  enterMark,
  finalScore,
  gradeFor,
  isUnsaved,
  markAbsent,
  MarkSheet,
  pickGrade,
  rowsOf,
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
])('%s of 50 is a %s, in whatever order the grades come', (marks, name) => {
  const known = grades.map((grade) => new AssessmentGrade(grade));
  expect(gradeFor(marks, 50, known)?.name).toBe(name);
});

describe('a mark that is entered', () => {
  const graded = sheetOf({ scoringType: 'marks_and_grades' });
  const [saved] = rowsOf(graded)[0].entries;

  it.each([
    ['41', { marks: 41, grade: 'B', grade_id: 2, result: 'Pass' }],
    ['0', { marks: 0, grade: 'F', grade_id: 5, result: 'Fail' }],
    ['51', { marks: 51, grade: null, grade_id: null, result: null, maxmarksExceed: true }],
    ['', { marks: null, grade: null, grade_id: null, result: null }],
    // Typed back, it is the saved one again.
    ['20', { marks: '20.0', grade: 'D' }],
  ])('"%s" brings its grade and result along', (typed, entry) => {
    expect(enterMark(enterMark(saved, '3', saved, graded), typed, saved, graded)).toMatchObject(
      entry,
    );
  });

  it.each([
    [{ passCriteria: 20 }, '19', 'Fail'],
    [{ passCriteria: '0' }, '0', 'Pass'],
    [{ passCriteria: '' }, '0', null],
    [{}, '50', null],
  ])('with %j, %s is judged %s', (exam, typed, result) => {
    const sheet = sheetOf({ scoringType: 'marks', ...exam });
    expect(enterMark(saved, typed, saved, sheet).result).toBe(result);
  });

  it('gives way to the saved one when the student was absent and it lay above the maximum', () => {
    const tooMuch = enterMark(saved, '60', saved, graded);
    expect(markAbsent(tooMuch, true, saved)).toMatchObject({
      marks: '20.0',
      is_absent: true,
      maxmarksExceed: false,
    });
  });
});

it('knows an unsaved student by what differs from the school’s marks', () => {
  const sheet = sheetOf({ scoringType: 'grades' });
  const [row] = rowsOf(sheet);
  const [saved] = row.entries;
  const withEntry = (entry: typeof saved) => ({ ...row, entries: [entry] });
  expect(isUnsaved(row, row)).toBe(false);
  const picked = pickGrade(saved, 'B', sheet);
  expect(picked).toMatchObject({ grade: 'B', grade_id: 2, result: 'Pass' });
  expect(isUnsaved(withEntry(picked), row)).toBe(true);
  expect(isUnsaved(withEntry(pickGrade(picked, 'D', sheet)), row)).toBe(false);
  expect(isUnsaved(withEntry({ ...saved, marks: 20 }), row)).toBe(false);
  expect(isUnsaved(withEntry({ ...saved, marks: null }), row)).toBe(true);
});

it.each([
  ['sum', 50],
  ['average', 66.67],
  ['bestof', 100],
])('adds attributes up by "%s"', (formula, score) => {
  const { data } = sheetOf(
    {},
    {
      maximum_marks: 100,
      assessment_attribute_profile: {
        formula,
        assessment_attributes: [
          { name: 'Content', maximum_marks: '5' },
          { name: 'Timing', maximum_marks: 15 },
        ],
      },
    },
  );
  const marks = [
    { name: 'Content', marks: 5 },
    { name: 'Timing', marks: '5' },
  ];
  expect(finalScore(marks, data.groupBatch)).toBeCloseTo(score);
});
