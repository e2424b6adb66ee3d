import { Id, Model } from '../models/model';
import { TimetablePeriod } from '../models/timetable';

/** A class of the school. */
export class Batch extends Model {
  declare id: Id;
  /** The full name is "Grade 5 - A", the name only "A". */
  declare fullName: string;
  declare name: string;
  declare courseId?: Id;
  declare courseName?: string;
  /** First and last day of the school year, in the server's format. */
  declare startDate: string;
  declare endDate?: string | null;
  /** Whether the signed-in employee is the tutor of the class. */
  declare tutor?: unknown;
  /** Whether the signed-in employee may mark the attendance in their lessons. */
  declare canMarkAttendance?: unknown;
  declare totalStudents?: number;
  declare totalSubjects?: number;
  declare timetableData?: BatchTimetable | null;

  constructor(record?: object) {
    super(record);
    if (this.timetableData) this.timetableData = new BatchTimetable(this.timetableData);
  }
}

/** Today's lessons of a class: whether it has a timetable, the number of lessons, and the current ones. */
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
  /** The entries keep the server's field names. */
  declare employees?: { full_name: string; profile_photo?: string }[] | null;

  declare subjectName: string;
  declare totalClasses?: Id;
  /** In per cent. */
  declare averageAttendance?: Id;
}

/** The attendance of a class since the start of the school year. */
export class BatchAttendance extends Model {
  declare attendanceType?: string;
  // For classes that take attendance in each lesson:
  declare totalAvgClass?: Id;
  declare totalClasses?: Id;
  declare subjects?: Subject[] | null;
  // For classes that take attendance once a day:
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

/** A school day of a class, with the number of absent students. */
export class BatchAttendanceDate extends Model {
  declare date: string;
  declare totalAbsentees?: Id;
}
