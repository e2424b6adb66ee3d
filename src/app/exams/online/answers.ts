import { entriesIn } from '../../core/http/reply';
import { AnswerSheetQuestion, OnlineExamResult } from './online-exam.provider';

const LETTERS = 'ABCDEFGHIJ';

/** The text key for the result of an exam. */
export const resultOf = ({ answers_evaluated, is_passed }: Partial<OnlineExamResult>): string =>
  `online_exam_results.${answers_evaluated ? (is_passed ? 'passed' : 'failed') : 'not_evaluated'}`;

/** The server sends no marks until the answers are evaluated. */
export const scoreOf = ({ total_score, max_marks }: Partial<OnlineExamResult>): string =>
  `${total_score ?? '–'}/${max_marks ?? '–'}`;

/** The options of a question, sorted by id. The first ten options have a letter. */
export const optionsOf = ({ answer_options }: AnswerSheetQuestion) =>
  entriesIn(answer_options)
    .sort((a, b) => a.id - b.id)
    .map(({ id, option }, index) => ({ id, option, letter: LETTERS[index] ?? '' }));

/** The letters of the options in an answer. Leaves out ids that are not among the options. */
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
