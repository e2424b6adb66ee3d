import { Id, Model } from '../models/model';
import { TimetablePeriod } from '../models/timetable';

/** A class. */
export class Batch extends Model {
  declare id: Id;
  /** "Grade 5 - A"; `name` is the last part alone. */
  declare fullName: string;
  declare name: string;
  declare courseId?: Id;
  declare courseName?: string;
  /** The days of its year, as the server writes them. */
  declare startDate: string;
  declare endDate?: string | null;
  /** The signed-in employee is its tutor; he may mark the attendance of his lessons there. */
  declare tutor?: unknown;
  declare canMarkAttendance?: unknown;
  declare totalStudents?: number;
  declare totalSubjects?: number;
  declare timetableData?: BatchTimetable | null;

  constructor(record?: object) {
    super(record);
    if (this.timetableData) this.timetableData = new BatchTimetable(this.timetableData);
  }
}

/** Whether a class has a timetable, how many lessons today, and those that are on. */
export class BatchTimetable extends Model {
  declare timetable?: unknown;
  declare total?: number;
  declare periods?: TimetablePeriod[] | null;

  constructor(record?: object) {
    super(record, { periods: TimetablePeriod });
  }
}

/** A subject of a class, or its row in an attendance report. */
export class Subject extends Model {
  declare id: Id;
  declare name: string;
  declare code?: string;
  declare maxWeeklyClasses?: Id;
  /** Members keep the server's names. */
  declare employees?: { full_name: string; profile_photo?: string }[] | null;

  declare subjectName: string;
  declare totalClasses?: Id;
  /** Per cent. */
  declare averageAttendance?: Id;
}

/** The attendance of a class since its year began. */
export class BatchAttendance extends Model {
  declare attendanceType?: string;
  /** With a register for each lesson. */
  declare totalAvgClass?: Id;
  declare totalClasses?: Id;
  declare subjects?: Subject[] | null;
  /** With a daily register. */
  declare totalNoWorkingDays?: Id;
  declare attendances?: {
    overall?: Id;
    last10Days?: Id;
    last1Month?: Id;
    last3Months?: Id;
  };

  constructor(reply?: object) {
    super(reply, { subjects: Subject });
  }
}

/** A school day of a class, with the number of its absentees. */
export class BatchAttendanceDate extends Model {
  declare date: string;
  declare totalAbsentees?: Id;
}
