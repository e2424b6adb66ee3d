import { dayjs } from '../../core/dates/dates';
import { Id, Model } from '../../core/models/model';
import { PeriodEmployee } from '../../core/models/timetable';
import { Subject } from '../../core/school/batch';

/** A student's attendance in this school year, in days or, with a register for each lesson, in lessons. */
export class StudentAttendanceOverview extends Model {
  /** See `AttendanceRegisterType`. */
  declare attendanceType?: string;
  declare startDate?: string | null;
  declare endDate?: string | null;
  declare totalLeaves?: Id | null;
  declare totalWorkingDays?: Id | null;
  /** Contains the number of lessons, not hours. */
  declare totalWorkingHours?: Id | null;
  declare subjects?: Subject[] | null;

  constructor(reply?: object) {
    super(reply, { subjects: Subject });
  }
}

export class StudentAbsentPeriod extends Model {
  declare startTime: string;
  declare endTime: string;
  /** Only absences have a reason. It may be an empty text. */
  declare reason?: string | null;
  declare subjectName: string;
  declare employeeData: PeriodEmployee[];

  constructor(record?: object) {
    super(record);
    // Servers send a list, a single teacher or nothing.
    const teachers = [this.employeeData ?? []].flat();
    this.employeeData = teachers.map((teacher) => new PeriodEmployee(teacher));
  }
}

/** A day on which a student missed lessons, with all lessons of this day. */
export class StudentLeaveDate extends Model {
  declare date: string;
  declare totalLeaves: Id;
  declare totalPeriods: Id;
  declare periodData?: StudentAbsentPeriod[] | null;

  constructor(record?: object) {
    super(record, { periodData: StudentAbsentPeriod });
  }
}

/** Whether a list of dates needs a heading with the month above this date. */
export const startsMonth = (date: string, previous: string | undefined): boolean =>
  !previous || !dayjs(date).isSame(previous, 'month');
