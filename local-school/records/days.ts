import type { Batch, Employee, Period } from './people.ts';
import { dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

// In all records, a day is a text (YYYY-MM-DD), so that days can be compared and sorted as texts.

export interface AcademicYear {
  id: number;
  name: string;
  start_date: string;
  end_date: string;
  is_active: boolean;
}

/** The current school year always began this many months ago, whatever today's date is. */
const MONTHS_SINCE_START = 10;

/** The last, the current and the next school year. Hilltop has none. */
export const academicYearsOf = perSchool(({ client_id }): AcademicYear[] =>
  client_id === 'hilltop'
    ? []
    : [-1, 0, 1].map((year) => {
        const [start, end] = [yearStart(year), yearStart(year + 1)];
        end.setDate(0);
        const years = new Set([start.getFullYear(), end.getFullYear()]);
        return {
          id: 22 + year,
          name: [...years].join(' - '),
          start_date: dayText(start),
          end_date: dayText(end),
          is_active: !year,
        };
      }),
);

/** The financial year begins a month before the school year. Hilltop has none. */
export function financialYearOf({ client_id }: School) {
  if (client_id === 'hilltop') return undefined;
  const [start, end] = [yearStart(0), yearStart(1)];
  start.setMonth(start.getMonth() - 1);
  end.setMonth(end.getMonth() - 1, 0);
  return { start_date: dayText(start), end_date: dayText(end) };
}

function yearStart(year: number): Date {
  const today = new Date();
  return new Date(today.getFullYear() + year, today.getMonth() - MONTHS_SINCE_START, 1);
}

/** The holidays of each month, from the `first` to the `last` day of the month. */
export const HOLIDAYS = [
  { title: 'First-of-the-month break', first: 1, last: 1 },
  {
    title: 'Short holidays',
    first: 24,
    last: 26,
    description: 'The office is open from 9 to 11.',
  },
];

export function isSchoolDay({ weekdays }: School, day: string): boolean {
  const date = dateOf(day);
  return (
    weekdays.includes(date.getDay()) &&
    !HOLIDAYS.some(({ first, last }) => date.getDate() >= first && date.getDate() <= last)
  );
}

/** The school days from `first` to `last`. By default, those of this school year until today. */
export function schoolDays(
  school: School,
  first = dayText(yearStart(0)),
  last = dayText(new Date()),
): string[] {
  // The loop below would never end at such a day.
  if (isNaN(dateOf(last).getTime())) throw new Error(`Not a day: ${last}`);
  const days: string[] = [];
  for (const date = dateOf(first); dayText(date) <= last; date.setDate(date.getDate() + 1))
    if (isSchoolDay(school, dayText(date))) days.push(dayText(date));
  return days;
}

export interface Lesson extends Period {
  batch: Batch;
}

/** All lessons and breaks of a day. There are none at weekends and on holidays. */
export function lessonsOn(school: School, day: string): Lesson[] {
  if (!isSchoolDay(school, day)) return [];
  const weekday = dateOf(day).getDay();
  return school.batches.flatMap((batch) =>
    batch.timetable
      .filter((period) => period.weekday === weekday)
      .map((period) => ({ ...period, batch })),
  );
}

/** Filters lessons or classes: `lessonsOn(school, day).filter(isTaughtBy(employee))`. */
export const isTaughtBy =
  (employee: Employee | undefined) =>
  ({ subjects }: Pick<Lesson, 'subjects'>): boolean =>
    subjects.some(({ teachers }) => teachers.includes(employee!));

/** The local midnight at which a day begins. */
export const dateOf = (day: string): Date => new Date(`${day}T00:00`);

/** A time in the school's format: "01:35 PM" or "13:35". */
export function hourText({ amPm }: School, time: string): string {
  if (!amPm) return time;
  const hours = Number(time.slice(0, 2));
  return `${String(hours % 12 || 12).padStart(2, '0')}${time.slice(2)} ${amPm[hours < 12 ? 0 : 1]}`;
}

/** A day in the school's format. */
export function dayIn({ client_id, locale }: School, day: string): string {
  if (client_id === 'hilltop') return day;
  const options = { day: 'numeric', month: 'long', year: 'numeric' } as const;
  return dateOf(day).toLocaleDateString(locale === 'ar' ? 'ar-u-nu-latn' : 'en-GB', options);
}

/** The current school year. Hilltop has none. */
export const currentYearOf = (school: School) =>
  academicYearsOf(school).find(({ is_active }) => is_active);
