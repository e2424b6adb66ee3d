import { Model } from '../../core/models/model';

/** The school days of a class in a range of days. */
export class AcademicDays extends Model {
  /** See `AttendanceRegisterType`. */
  declare attendanceType?: string;
  declare dates?: AcademicMonth[] | null;

  constructor(record?: object | null) {
    super(record ?? {}, { dates: AcademicMonth });
  }
}

export class AcademicMonth extends Model {
  /** For example "Jun 2024" or "JUN 2024". */
  declare monthYear?: string | null;
  declare days?: AcademicDay[] | null;

  constructor(record?: object) {
    super(record, { days: AcademicDay });
  }
}

export class AcademicDay extends Model {
  declare date: string;
  /** The absentees of this day have been saved. */
  declare marked?: boolean;
}

const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ');

/** Returns the first day of a month. The server sends its name in English. */
export function monthOf(monthYear?: string | null): Date {
  const [month, year] = (monthYear ?? '').toLowerCase().split(' ');
  return new Date(Number(year), MONTHS.indexOf(month), 1);
}
