import {
  Assignment,
  AssignmentAnswer,
  EVALUATION_TYPE_GRADE,
  EVALUATION_TYPE_MARKS,
} from '../records';
import { isEmpty, numberIn, Values } from '../schema-form';

/** Undefined if the assignment has neither marks nor grades. */
export function scaleOf({
  enable_evaluation,
  evaluation_type,
}: Assignment): 'marks' | 'grade' | undefined {
  if (!enable_evaluation) return undefined;
  if (evaluation_type === EVALUATION_TYPE_MARKS) return 'marks';
  return evaluation_type === EVALUATION_TYPE_GRADE ? 'grade' : undefined;
}

/** Returns the key of the error message. Undefined if the marks are valid. */
export function markFault(marks: string, { maximum_mark }: Assignment): string | undefined {
  const number = numberIn(marks);
  if (Number.isNaN(number)) return 'please_enter_the_marks_obtained.';
  if (number < 0) return 'minmarkserror';
  return !isEmpty(maximum_mark) && number > Number(maximum_mark) ? 'maxmarkserror' : undefined;
}

/** The marks or the grade for the server. Undefined if they are missing or invalid. */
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

/** Returns "8/10" or the name of the grade. Undefined until the teacher has evaluated the answer. */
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
