import { Model } from './model';

/** A teacher of a period. */
export class PeriodEmployee extends Model {
  declare employeeName: string;
}

export class TimetablePeriod extends Model {
  declare subjectName: string;
  /** The class with its course, for teachers. Its own students see `batchName`. */
  declare batchFullName: string;
  declare batchName: string;
  declare classroomName?: string;
  declare isBreak?: boolean;
  declare startTime: string;
  declare endTime: string;
  declare employeeData?: PeriodEmployee[] | null;

  constructor(record?: object) {
    super(record, { employeeData: PeriodEmployee });
  }
}

/** The periods of a day, sorted by their start. */
export class Timetable extends Model {
  /** The English name of a weekday. */
  declare day: string;
  declare periods?: TimetablePeriod[] | null;

  constructor(record?: object) {
    super(record, { periods: TimetablePeriod });
    // An invalid time is NaN. Periods with such a time keep their place.
    this.periods?.sort((a, b) => timeOf(a) - timeOf(b) || 0);
  }
}

const timeOf = ({ startTime }: TimetablePeriod) => Date.parse(`1970/01/01 ${startTime}`);
