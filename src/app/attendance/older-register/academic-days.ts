import { Model } from '../../core/models/model';

/** The working days of a class within some weeks. */
export class AcademicDays extends Model {
  /** See `AttendanceRegisterType`. */
  declare attendanceType?: string;
  declare dates?: AcademicMonth[] | null;

  constructor(record?: object | null) {
    super(record ?? {}, { dates: AcademicMonth });
  }
}

export class AcademicMonth extends Model {
  /** "Jun 2024", in any case. */
  declare monthYear?: string | null;
  declare days?: AcademicDay[] | null;

  constructor(record?: object) {
    super(record, { days: AcademicDay });
  }
}

export class AcademicDay extends Model {
  declare date: string;
  /** Its absentees have been saved. */
  declare marked?: boolean;
}

const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ');

/** The first day of a month that the server names in English. */
export function monthOf(monthYear?: string | null): Date {
  const [month, year] = (monthYear ?? '').toLowerCase().split(' ');
  return new Date(Number(year), MONTHS.indexOf(month), 1);
}
