import { Batch } from '../../../core/school/batch';
import { AttendanceRegisterType } from '../../attendance';

/** The class tutor marks a daily register. The teachers of the lessons mark a register for each lesson. */
export function mayMark(
  { tutor, canMarkAttendance, totalStudents = 0, totalSubjects = 0 }: Partial<Batch>,
  registerType?: string,
): boolean {
  if (totalStudents <= 0) return false;
  if (registerType === AttendanceRegisterType.DAILY) return !!tutor;
  const hasLessons = registerType === AttendanceRegisterType.SUBJECT_WISE && totalSubjects > 0;
  return hasLessons && !!canMarkAttendance;
}
