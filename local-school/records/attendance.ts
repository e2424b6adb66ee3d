import { lessonsOn, schoolDays, type Lesson } from './days.ts';
import { takes, type Student, type Subject } from './people.ts';
import { chance, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

/**
 * A student who was away or late: on a day or, where his class has a register for each lesson, in
 * one lesson. Who has no record was there.
 */
export interface Absence {
  id: number;
  student: Student;
  day: string;
  /** The lesson's; a daily register has neither. */
  class_timing_id?: number;
  subject?: Subject;
  /** A daily register knows half days. */
  forenoon?: boolean;
  afternoon?: boolean;
  reason: string;
  /** Without one, the student was absent. */
  label?: AttendanceLabel;
  notification_sent: boolean;
}

type Mark = Omit<Absence, 'id' | 'notification_sent'>;

export interface AttendanceLabel {
  id: number;
  name: string;
  attendance_type: 'Present' | 'Absent' | 'Late';
}

/** Hilltop has no labels; elsewhere only "Late" has one. */
export const labelsOf = perSchool(({ client_id, locale }): AttendanceLabel[] =>
  client_id === 'hilltop'
    ? []
    : [{ id: 3, name: locale === 'ar' ? 'متأخر' : 'Late', attendance_type: 'Late' }],
);

const REASONS = [
  '',
  'Fever',
  'Dentist',
  'The bus did not come. We waited at the old town for forty minutes, called the office twice, and then took a taxi together with the neighbours, whose children are in Grade 8.',
  'Family celebration',
];

const ARABIC_REASONS = [
  '',
  'حمى',
  'موعد عند طبيب الأسنان',
  'لم تأت الحافلة. انتظرنا أربعين دقيقة عند المدينة القديمة، واتصلنا بالمكتب مرتين، ثم جئنا بسيارة أجرة مع الجيران.',
  'مناسبة عائلية',
];

/** Everybody's absences since the year began, in the order in which they were marked. */
export const absencesOf = perSchool((school): Absence[] => {
  const absences: Absence[] = [];
  const [late] = labelsOf(school);
  const reasons = school.locale === 'ar' ? ARABIC_REASONS : REASONS;
  const today = dayText(new Date());
  const days = schoolDays(school);
  days.forEach((day, index) => {
    // A week ago nobody was missing; three days before, half the school had the flu.
    const rate = { 1: 0.15, 5: 0, 8: 0.5 }[days.length - index] ?? 0.04;
    const lessons = lessonsOn(school, day);
    for (const student of school.students) {
      const { batch } = student;
      const isDaily = batch.attendance_type === 'Daily';
      // What `teacher` and those with lessons to mark do today is left to them.
      if (day === today && (!isDaily || batch.tutor === school.employees[1])) continue;
      if (chance(student.id, index) >= rate) continue;
      const kind = Math.floor(chance(index, student.id) * 8);
      const absence = {
        student,
        day,
        reason: reasons[(kind + index) % reasons.length],
        label: kind ? undefined : late,
        notification_sent: index % 2 === 0,
      };
      const add = (rest: Partial<Absence>) =>
        absences.push({ id: absences.length + 1, ...absence, ...rest });
      if (isDaily) add({ forenoon: kind !== 1, afternoon: kind !== 2 });
      // Who comes late misses the first lesson only.
      else
        lessonsFor(student, lessons)
          .slice(0, kind ? undefined : 1)
          .forEach(add);
    }
  });
  return absences;
});

/** The lessons that a student has, each with the one subject that he takes. */
const lessonsFor = (student: Student, lessons: Lesson[]) =>
  lessons
    .filter(({ batch }) => batch === student.batch)
    .flatMap(({ class_timing_id, subjects }) =>
      subjects
        .filter((subject) => takes(student, subject))
        .map((subject) => ({ class_timing_id, subject })),
    );

/** No two marks have the same id, also when one has been deleted. */
let lastMark = 100_000;

/** Halves of a day count for who was absent. */
const sameMark = (one: Mark, other: Mark) =>
  one.label === other.label &&
  one.reason === other.reason &&
  (!!one.label || (one.forenoon === other.forenoon && one.afternoon === other.afternoon));

/**
 * Marks a student, in place of what was marked for the same day or lesson. A mark that stays the same
 * keeps its record: his family has been told of it.
 */
export function mark(school: School, absence: Mark): Absence {
  const { student, day, class_timing_id } = absence;
  const isFor = (one: Absence) =>
    one.student === student && one.day === day && one.class_timing_id === class_timing_id;
  const former = absencesOf(school).find(isFor);
  if (former && sameMark(former, absence)) return former;
  unmark(school, isFor);
  const marked = { ...absence, id: ++lastMark, notification_sent: false };
  absencesOf(school).push(marked);
  return marked;
}

/** The students were there after all. */
export function unmark(school: School, isMeant: (absence: Absence) => boolean): void {
  const absences = absencesOf(school);
  absences.splice(0, absences.length, ...absences.filter((one) => !isMeant(one)));
}

/**
 * How many days or lessons a student has had, this year or within some school days, and how many he
 * missed. Who is late was there.
 */
export function attendanceOf(school: School, student: Student, days = schoolDays(school)) {
  const isDaily = student.batch.attendance_type === 'Daily';
  const total = isDaily
    ? days.length
    : days.flatMap((day) => lessonsFor(student, lessonsOn(school, day))).length;
  const missed = absencesOf(school)
    .filter((one) => one.student === student && one.label?.attendance_type !== 'Late')
    .filter(({ day }) => day >= days[0] && day <= days.at(-1)!)
    .reduce((sum, { forenoon, afternoon }) => sum + (forenoon === afternoon ? 1 : 0.5), 0);
  return { total, missed, percentage: Math.round((1 - missed / total) * 10_000) / 100 };
}
