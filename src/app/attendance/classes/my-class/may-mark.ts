import { Batch } from '../../../core/school/batch';
import { AttendanceRegisterType } from '../../attendance';

/** A daily register is the tutor's, one with lessons belongs to those who teach them. */
export function mayMark(
  { tutor, canMarkAttendance, totalStudents = 0, totalSubjects = 0 }: Partial<Batch>,
  registerType?: string,
): boolean {
  if (totalStudents <= 0) return false;
  if (registerType === AttendanceRegisterType.DAILY) return !!tutor;
  const hasLessons = registerType === AttendanceRegisterType.SUBJECT_WISE && totalSubjects > 0;
  return hasLessons && !!canMarkAttendance;
}
