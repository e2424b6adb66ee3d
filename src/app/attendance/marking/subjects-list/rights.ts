import { isSet } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AttendancePeriodEmployee } from '../../periods';

/** The employee who opens the list of lessons. */
export interface Viewer {
  /** Ids are compared strictly: "12" is not 12. */
  employeeId: Id;
  employeeNumber?: string;
  /** The employee is a substitute for the administrator. The server sends true, 1 or "1". */
  isAlternateAdmin?: unknown;
}

/** Whether the viewer can open a teacher's lesson. The administrator can't open elective lessons. */
export const mayOpen = (
  { employeeId, employeeNumber, isAlternateAdmin }: Viewer,
  teacher: AttendancePeriodEmployee,
  isElective: boolean,
): boolean =>
  teacher.id === employeeId ||
  isSet(isAlternateAdmin) ||
  (!isElective && employeeNumber === 'admin');
