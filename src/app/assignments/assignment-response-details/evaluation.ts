import {
  Assignment,
  AssignmentAnswer,
  EVALUATION_TYPE_GRADE,
  EVALUATION_TYPE_MARKS,
} from '../records';
import { isEmpty, numberIn, Values } from '../schema-form';

/** What an answer is measured by; nothing where the assignment is not evaluated. */
export function scaleOf({
  enable_evaluation,
  evaluation_type,
}: Assignment): 'marks' | 'grade' | undefined {
  if (!enable_evaluation) return undefined;
  if (evaluation_type === EVALUATION_TYPE_MARKS) return 'marks';
  return evaluation_type === EVALUATION_TYPE_GRADE ? 'grade' : undefined;
}

/** Key of what is wrong with marks. */
export function markFault(marks: string, { maximum_mark }: Assignment): string | undefined {
  const number = numberIn(marks);
  if (Number.isNaN(number)) return 'please_enter_the_marks_obtained.';
  if (number < 0) return 'minmarkserror';
  return !isEmpty(maximum_mark) && number > Number(maximum_mark) ? 'maxmarkserror' : undefined;
}

/** What accepting and rejecting send of marks or a grade; nothing while that is missing or wrong. */
export function evaluationToSend(
  assignment: Assignment,
  marks: string,
  grade: string | undefined,
): Values | undefined {
  const scale = scaleOf(assignment);
  if (scale === 'marks')
    return markFault(marks, assignment) ? undefined : { total_marks: numberIn(marks) };
  if (scale === 'grade') return grade ? { grade_awarded: grade } : undefined;
  return {};
}

/** "8/10" or the grade's name, once there is one. */
export function resultOf(
  { status, total_marks, grade_awarded }: AssignmentAnswer,
  assignment: Assignment,
): string | undefined {
  const scale = scaleOf(assignment);
  if (!status) return undefined;
  if (scale === 'marks' && total_marks != null)
    return `${total_marks}/${assignment.maximum_mark ?? ''}`;
  return scale === 'grade' ? (grade_awarded ?? undefined) : undefined;
}
