import { Model } from './model';

/** A teacher of a period. */
export class PeriodEmployee extends Model {
  declare employeeName: string;
}

export class TimetablePeriod extends Model {
  declare subjectName: string;
  /** The class, as teachers know it; `batchName` is for its own students. */
  declare batchFullName: string;
  declare batchName: string;
  /** Where it is. */
  declare classroomName?: string;
  declare isBreak?: boolean;
  declare startTime: string;
  declare endTime: string;
  declare employeeData?: PeriodEmployee[] | null;

  constructor(record?: object) {
    super(record, { employeeData: PeriodEmployee });
  }
}

/** A day's periods, in the order of the day. */
export class Timetable extends Model {
  /** The English name of a weekday. */
  declare day: string;
  declare periods?: TimetablePeriod[] | null;

  constructor(record?: object) {
    super(record, { periods: TimetablePeriod });
    // Unreadable times give NaN: such periods stay where the server put them.
    this.periods?.sort((a, b) => timeOf(a) - timeOf(b) || 0);
  }
}

const timeOf = ({ startTime }: TimetablePeriod) => Date.parse(`1970/01/01 ${startTime}`);
