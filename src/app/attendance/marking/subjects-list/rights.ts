import { isSet } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AttendancePeriodEmployee } from '../../periods';

/** Who looks at the lessons. */
export interface Viewer {
  /** An id compares strictly: "12" is not 12. */
  employeeId: Id;
  employeeNumber?: string;
  /** Somebody who stands in for the administrator, as the server says it. */
  isAlternateAdmin?: unknown;
}

/** Whether the lesson of a teacher is open to somebody. The administrator has no say in electives. */
export const mayOpen = (
  { employeeId, employeeNumber, isAlternateAdmin }: Viewer,
  teacher: AttendancePeriodEmployee,
  isElective: boolean,
): boolean =>
  teacher.id === employeeId ||
  isSet(isAlternateAdmin) ||
  (!isElective && employeeNumber === 'admin');
