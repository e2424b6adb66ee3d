import { evaluationToSend, resultOf } from './evaluation';

const byMarks = { id: 1, title: '', enable_evaluation: true, evaluation_type: 0, maximum_mark: 10 };
const byGrade = { ...byMarks, evaluation_type: 1 };

it.each([
  [byMarks, '7.5', undefined, { total_marks: 7.5 }],
  [byMarks, '10', undefined, { total_marks: 10 }],
  [byMarks, '10.5', undefined, undefined],
  [byMarks, '-1', undefined, undefined],
  [byMarks, '', undefined, undefined],
  [{ ...byMarks, maximum_mark: 2000 }, '1,000', undefined, { total_marks: 1000 }],
  [byGrade, '', 'A', { grade_awarded: 'A' }],
  [byGrade, '3', undefined, undefined],
  [{ ...byGrade, enable_evaluation: false }, '', undefined, {}],
])('for %o, marks "%s" and grade %s, sends %o', (assignment, marks, grade, expected) => {
  expect(evaluationToSend(assignment, marks, grade)).toEqual(expected);
});

it.each([
  [{ status: 'ACCEPTED', total_marks: 0 }, '0/10'],
  [{ status: 0, total_marks: 8 }, undefined],
  [{ status: 'REJECTED', total_marks: null }, undefined],
] as const)('shows the result of %o as %s', (answer, expected) => {
  expect(resultOf({ id: 1, assignment_id: 1, ...answer }, byMarks)).toBe(expected);
});
