import { isRight, lettersOf, optionsOf, resultOf } from './answers';
import { endOf } from './exam-window';
import { AnswerSheetQuestion } from './online-exam.provider';

const question = (fields: Partial<AnswerSheetQuestion>): AnswerSheetQuestion => ({
  question_number: 1,
  answer_options: [12, 10, 11].map((id) => ({ id, option: `Option ${id}` })),
  correct_answer: [11],
  ...fields,
});

it('assigns letters to the options by their ids, and shows the same letters for answers', () => {
  const chosen = question({ answer: [11, 12, 99] });
  expect(optionsOf(chosen).map(({ id, letter }) => [id, letter])).toEqual([
    [10, 'A'],
    [11, 'B'],
    [12, 'C'],
  ]);
  expect(lettersOf(chosen, chosen.answer)).toEqual(['B', 'C']);
});

it.each([
  [[11], true],
  [[10], false],
  [[], false],
  [undefined, false],
])('marks the answer %j as right: %s', (answer, right) => {
  expect(isRight(question({ answer }))).toBe(right);
});

it.each([
  [{ answers_evaluated: false, is_passed: true }, 'not_evaluated'],
  [{ answers_evaluated: true, is_passed: true }, 'passed'],
  [{ answers_evaluated: true, is_passed: false }, 'failed'],
])('shows the result of %j as %s', (exam, result) => {
  expect(resultOf(exam)).toBe(`online_exam_results.${result}`);
});

it.each([
  ['loadstart', 'online_student_exam/start_exam?id=4', undefined],
  ['loadstart', 'online_student_exam/save_exam?next=/online_student_exam/finish_exam', undefined],
  ['loadstart', 'online_student_exam/finish_exam', {}],
  ['loadstart', 'user/mobile_dashboard', { toast: 'toast.error_load_exam' }],
  ['loaderror', 'online_student_exam/save_exam', { toast: 'toast.error_save_exam' }],
  ['loaderror', 'online_student_exam/start_exam', { toast: 'toast.error_start_exam' }],
  ['loaderror', 'news', {}],
] as const)('after the event %s for %s, ends the exam with %j', (type, page, end) => {
  expect(endOf({ type, url: `https://riverside.example/${page}` }, false)).toEqual(end);
});
