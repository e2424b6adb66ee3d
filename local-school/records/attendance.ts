import { lessonsOn, schoolDays, type Lesson } from './days.ts';
import { takes, type Student, type Subject } from './people.ts';
import { chance, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

/**
 * The record of an absent or late student: for a day or, if the class has a register for each
 * lesson, for one lesson. Students without a record were present.
 */
export interface Absence {
  id: number;
  student: Student;
  day: string;
  /** The lesson and its subject. Daily registers have neither. */
  class_timing_id?: number;
  subject?: Subject;
  /** Only in daily registers: the half of the day that the student has missed. */
  forenoon?: boolean;
  afternoon?: boolean;
  reason: string;
  /** Without a label, the student was absent. */
  label?: AttendanceLabel;
  notification_sent: boolean;
}

type Mark = Omit<Absence, 'id' | 'notification_sent'>;

export interface AttendanceLabel {
  id: number;
  name: string;
  attendance_type: 'Present' | 'Absent' | 'Late';
}

/** Hilltop has no labels. The other schools have one, "Late". */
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

/** All absences of this school year, in the order in which they were marked. */
export const absencesOf = perSchool((school): Absence[] => {
  const absences: Absence[] = [];
  const [late] = labelsOf(school);
  const reasons = school.locale === 'ar' ? ARABIC_REASONS : REASONS;
  const today = dayText(new Date());
  const days = schoolDays(school);
  days.forEach((day, index) => {
    // On the fifth school day from the end, nobody is absent. On the eighth, half of the school is.
    const rate = { 1: 0.15, 5: 0, 8: 0.5 }[days.length - index] ?? 0.04;
    const lessons = lessonsOn(school, day);
    for (const student of school.students) {
      const { batch } = student;
      const isDaily = batch.attendance_type === 'Daily';
      // Today's registers of `teacher` and of all lessons start empty, so that users can mark them.
      if (day === today && (!isDaily || batch.tutor === school.employees[1])) continue;
      if (chance(student.id, index) >= rate) continue;
      // 0 is late, 1 and 2 are half days, all others are whole days.
      const kind = Math.floor(chance(index, student.id) * 8);
      const isLate = kind === 0;
      const absence = {
        student,
        day,
        reason: reasons[(kind + index) % reasons.length],
        label: isLate ? late : undefined,
        notification_sent: index % 2 === 0,
      };
      const add = (rest: Partial<Absence>) =>
        absences.push({ id: absences.length + 1, ...absence, ...rest });
      if (isDaily) add({ forenoon: kind !== 1, afternoon: kind !== 2 });
      // Late students miss only the first lesson.
      else
        lessonsFor(student, lessons)
          .slice(0, isLate ? 1 : undefined)
          .forEach(add);
    }
  });
  return absences;
});

/** The lessons of a student. Each elective lesson has the subject that the student takes. */
const lessonsFor = (student: Student, lessons: Lesson[]) =>
  lessons
    .filter(({ batch }) => batch === student.batch)
    .flatMap(({ class_timing_id, subjects }) =>
      subjects
        .filter((subject) => takes(student, subject))
        .map((subject) => ({ class_timing_id, subject })),
    );

/** The ids of deleted records are not used again. */
let lastId = 100_000;

/** The half of the day only matters for absent students, not for late ones. */
const sameMark = (first: Mark, other: Mark) =>
  first.label === other.label &&
  first.reason === other.reason &&
  (!!first.label || (first.forenoon === other.forenoon && first.afternoon === other.afternoon));

/**
 * Marks a student, and replaces the record for the same day or lesson. If nothing changes, the old
 * record stays, because it says whether the family was notified.
 */
export function mark(school: School, absence: Mark): Absence {
  const { student, day, class_timing_id } = absence;
  const isForSameTime = (absence: Absence) =>
    absence.student === student &&
    absence.day === day &&
    absence.class_timing_id === class_timing_id;
  const existing = absencesOf(school).find(isForSameTime);
  if (existing && sameMark(existing, absence)) return existing;
  unmark(school, isForSameTime);
  const marked = { ...absence, id: ++lastId, notification_sent: false };
  absencesOf(school).push(marked);
  return marked;
}

/** Deletes the matching records. Without a record, a student counts as present. */
export function unmark(school: School, matches: (absence: Absence) => boolean): void {
  const absences = absencesOf(school);
  absences.splice(0, absences.length, ...absences.filter((absence) => !matches(absence)));
}

/**
 * Counts the days or lessons of a student, and how many of them the student missed. Without `days`,
 * counts the whole school year until today. Late students count as present.
 */
export function attendanceOf(school: School, student: Student, days = schoolDays(school)) {
  const isDaily = student.batch.attendance_type === 'Daily';
  const total = isDaily
    ? days.length
    : days.flatMap((day) => lessonsFor(student, lessonsOn(school, day))).length;
  const missed = absencesOf(school)
    .filter((absence) => absence.student === student && absence.label?.attendance_type !== 'Late')
    .filter(({ day }) => day >= days[0] && day <= days.at(-1)!)
    .reduce((sum, { forenoon, afternoon }) => sum + (forenoon === afternoon ? 1 : 0.5), 0);
  return { total, missed, percentage: Math.round((1 - missed / total) * 10_000) / 100 };
}
