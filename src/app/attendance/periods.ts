import { Id, Model } from '../core/models/model';

/** A teacher of a lesson. */
export class AttendancePeriodEmployee extends Model {
  declare id: Id;
  declare name: string;
}

/** A subject of an elective lesson. Each student takes one of these subjects. */
export class AttendancePeriodSubject extends Model {
  declare id: Id;
  declare name: string;
  /** Only in reports. */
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
  /** In the school's format, for example "08:15 AM". */
  declare startTime: string;
  declare endTime: string;
  /** Only in reports. */
  declare noAbsentees?: Id | null;
  declare employees?: AttendancePeriodEmployee[] | null;
  /** Only elective lessons have this list. It may be empty. */
  declare subjects?: AttendancePeriodSubject[] | null;

  constructor(record?: object) {
    super(record, { employees: AttendancePeriodEmployee, subjects: AttendancePeriodSubject });
  }
}
