import type { Batch, Employee, Period } from './people.ts';
import { dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

/**
 * The school's year: which days are school days, and what is taught on them. A day is a text,
 * YYYY-MM-DD, so that days compare and sort as texts do.
 */
export interface AcademicYear {
  id: number;
  name: string;
  start_date: string;
  end_date: string;
  is_active: boolean;
}

/** Months of the current year that lie behind today, whatever day it is. */
const MONTHS_BEHIND = 10;

/** The last year, this one and the next. Hilltop does without academic years. */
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

/** In which the school counts its money: it began a month before the academic one. Hilltop has none. */
export function financialYearOf({ client_id }: School) {
  if (client_id === 'hilltop') return undefined;
  const [start, end] = [yearStart(0), yearStart(1)];
  start.setMonth(start.getMonth() - 1);
  end.setMonth(end.getMonth() - 1, 0);
  return { start_date: dayText(start), end_date: dayText(end) };
}

function yearStart(year: number): Date {
  const today = new Date();
  return new Date(today.getFullYear() + year, today.getMonth() - MONTHS_BEHIND, 1);
}

/** Days of each month without school. */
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

/** The school days from the first to the last day; without days, those of this year until today. */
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

/** All lessons and breaks of a day: none at weekends and on holidays. */
export function lessonsOn(school: School, day: string): Lesson[] {
  if (!isSchoolDay(school, day)) return [];
  const weekday = dateOf(day).getDay();
  return school.batches.flatMap((batch) =>
    batch.timetable
      .filter((period) => period.weekday === weekday)
      .map((period) => ({ ...period, batch })),
  );
}

/** For lessons and classes: `lessonsOn(school, day).filter(isTaughtBy(employee))`. */
export const isTaughtBy =
  (employee: Employee | undefined) =>
  ({ subjects }: Pick<Lesson, 'subjects'>): boolean =>
    subjects.some(({ teachers }) => teachers.includes(employee!));

/** The local midnight at which a day begins. */
export const dateOf = (day: string): Date => new Date(`${day}T00:00`);

/** An hour as the school writes it: "01:35 PM" at one, "13:35" at another. */
export function hourText({ halves }: School, time: string): string {
  if (!halves) return time;
  const hours = Number(time.slice(0, 2));
  return `${String(hours % 12 || 12).padStart(2, '0')}${time.slice(2)} ${halves[hours < 12 ? 0 : 1]}`;
}

/** Each school writes days in its own way. */
export function dayIn({ client_id, locale }: School, day: string): string {
  if (client_id === 'hilltop') return day;
  const options = { day: 'numeric', month: 'long', year: 'numeric' } as const;
  return dateOf(day).toLocaleDateString(locale === 'ar' ? 'ar-u-nu-latn' : 'en-GB', options);
}

/** The year in which pupils are admitted now; Hilltop has none. */
export const currentYearOf = (school: School) =>
  academicYearsOf(school).find(({ is_active }) => is_active);
