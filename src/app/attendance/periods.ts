import { Id, Model } from '../core/models/model';

/** A teacher of a lesson. */
export class AttendancePeriodEmployee extends Model {
  declare id: Id;
  declare name: string;
}

/** One of the subjects among which the students of an elective lesson are divided. */
export class AttendancePeriodSubject extends Model {
  declare id: Id;
  declare name: string;
  /** In reports alone. */
  declare noAbsentees?: Id | null;
  declare employees?: AttendancePeriodEmployee[] | null;

  constructor(record?: object) {
    super(record, { employees: AttendancePeriodEmployee });
  }
}

/** A lesson of a class on a day. */
export class AttendancePeriod extends Model {
  declare subjectName: string;
  declare subjectId?: Id;
  declare classTimingId: Id;
  /** As the school writes hours. */
  declare startTime: string;
  declare endTime: string;
  /** In reports alone. */
  declare noAbsentees?: Id | null;
  declare employees?: AttendancePeriodEmployee[] | null;
  /** Of an elective lesson alone, be the list empty. */
  declare subjects?: AttendancePeriodSubject[] | null;

  constructor(record?: object) {
    super(record, { employees: AttendancePeriodEmployee, subjects: AttendancePeriodSubject });
  }
}
