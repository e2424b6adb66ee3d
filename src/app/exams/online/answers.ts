import { entriesIn } from '../../core/http/reply';
import { AnswerSheetQuestion, OnlineExamResult } from './online-exam.provider';

const LETTERS = 'ABCDEFGHIJ';

/** Key of the word for what became of an exam. */
export const resultOf = ({ answers_evaluated, is_passed }: Partial<OnlineExamResult>): string =>
  `online_exam_results.${answers_evaluated ? (is_passed ? 'passed' : 'failed') : 'not_evaluated'}`;

/** Marks are missing until somebody has evaluated them. */
export const scoreOf = ({ total_score, max_marks }: Partial<OnlineExamResult>): string =>
  `${total_score ?? '–'}/${max_marks ?? '–'}`;

/** The question's options in their order, with a letter each; from the eleventh on, without one. */
export const optionsOf = ({ answer_options }: AnswerSheetQuestion) =>
  entriesIn(answer_options)
    .sort((one, other) => one.id - other.id)
    .map(({ id, option }, index) => ({ id, option, letter: LETTERS[index] ?? '' }));

/** Letters of an answer; what is no option of the question has none. */
export function lettersOf(
  question: AnswerSheetQuestion,
  answer: AnswerSheetQuestion['answer'],
): string[] {
  const options = optionsOf(question);
  const ids = Array.isArray(answer) ? answer : [];
  return ids.flatMap((id) => options.find((option) => option.id === id)?.letter || []);
}

export const isRight = ({ answer, correct_answer }: AnswerSheetQuestion): boolean =>
  Array.isArray(answer) && answer.length > 0 && !!correct_answer?.includes(answer[0]);
