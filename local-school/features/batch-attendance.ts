/*
 * Calculates attendance reports for a class and lists its students with their absences on a given
 * day. Percentages are derived afresh from school days, lessons and absence records: average does
 * this for the whole class, subjectAttendance for a single subject, and both finish in percent.
 * The batch_reports route picks one of several reply forms, by the presence of a start date and
 * then by the way the class keeps its registers. In the counts made here, a record with a label
 * means that the student came late and does not count as an absence.
 */
import { listFor, only, type Feature } from '../feature.ts';
import { absencesOf, attendanceOf } from '../records/attendance.ts';
import { dateOf, isSchoolDay, lessonsOn, schoolDays } from '../records/days.ts';
import { takes, type Batch, type Student, type Subject } from '../records/people.ts';
import { daysFromNow, dayText } from '../records/samples.ts';
import type { School } from '../records/schools.ts';

/**
 * Scaling by 10,000 before rounding keeps two decimals: 2 of 3 gives 6667 and then 66.67. With a
 * whole of 0, the result of 0 / 0 is NaN, which JSON writes as null.
 */
const percent = (part: number, whole: number) => Math.round((part / whole) * 10_000) / 100;

/** The attendance of a class in percent. Without students, the reply contains null. */
function average(school: School, batch: Batch, days?: string[]) {
  const students = school.students.filter((student) => student.batch === batch);
  const figures = students.map((student) => attendanceOf(school, student, days));
  // Totals are added up before dividing, so students with more sessions weigh more. If one misses
  // 0 of 10 and another 30 of 30, the result is 10 of 40, or 25 percent, not the mean of 100 and
  // 0.
  const sum = (key: 'total' | 'missed') => figures.reduce((all, figure) => all + figure[key], 0);
  return percent(sum('total') - sum('missed'), sum('total'));
}

function subjectAttendance(school: School, batch: Batch, subject: Subject) {
  // Walks through the school days and counts the lessons that include the subject; a subject with
  // two lessons on a day counts twice.
  const total_classes = schoolDays(school)
    .flatMap((day) => lessonsOn(school, day))
    .filter(({ subjects }) => subjects.includes(subject)).length;
  const students = school.students.filter(
    (student) => student.batch === batch && takes(student, subject),
  );
  const missed = absencesOf(school).filter(
    (absence) => absence.subject === subject && !absence.label,
  ).length;
  // The number of possible attendances, one for each student and lesson: 40 lessons and 25
  // students make 1000, so 30 absences leave 97 percent.
  const all = total_classes * students.length;
  return {
    subject_name: subject.name,
    total_classes,
    average_attendance: percent(all - missed, all),
  };
}

/** Students without a roll number joined the class last week. */
const isEligible = ({ roll_no }: Student, day: string) =>
  roll_no !== null || day >= dayText(daysFromNow(-7));

/** Attendance reports for a class, and the absent students of a day. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  members.get('/api/batches/:id/academic_days', staff, (c) => {
    const { school } = c.var;
    const batch = school.batches.find(({ id }) => id === Number(c.req.param('id')));
    if (!batch) return c.json({ success: false });
    const { start_date, end_date } = c.req.query();
    // The days on which at least one student of the class has a record, late ones included.
    const marked = new Set(
      absencesOf(school).flatMap(({ student, day }) => (student.batch === batch ? day : [])),
    );
    const days = schoolDays(school, start_date, end_date).reverse();
    // The first seven characters are the year and month. A set keeps the order of insertion, so
    // the months follow the reversed order of the days.
    const months = [...new Set(days.map((day) => day.slice(0, 7)))].map((month) => ({
      month_year: dateOf(`${month}-01`).toLocaleString('en', { month: 'short', year: 'numeric' }),
      days: days
        .filter((day) => day.startsWith(month))
        // Past days without absent students are marked, too. Only today's register can still be open.
        .map((date) => ({ date, marked: date < dayText(new Date()) || marked.has(date) })),
    }));
    return c.json({
      success: true,
      academic_days: { attendance_type: batch.attendance_type, dates: listFor(school, months) },
    });
  });

  members.get('/api/student_attendances/batch_reports', staff, (c) => {
    const { school } = c.var;
    const { batch_id, start_date, end_date } = c.req.query();
    const batch = school.batches.find(({ id }) => id === Number(batch_id));
    if (!batch) return c.json({ success: false });

    // A start date asks for absentees by day, whatever kind of register the class keeps.
    if (start_date) {
      const absences = absencesOf(school).filter(({ student }) => student.batch === batch);
      const dates = schoolDays(school, start_date, end_date).map((date) => {
        // A student who missed several lessons that day has several records; the set below counts
        // that student once.
        const away = absences.filter(({ day, label }) => day === date && !label);
        return { date, total_absentees: new Set(away.map(({ student }) => student)).size };
      });
      return c.json({ success: true, dates: listFor(school, dates) });
    }

    const { attendance_type } = batch;
    // Such classes have registers for lessons, so figures are given by subject, and total_classes
    // adds up the lessons of all subjects.
    if (attendance_type === 'SubjectWise') {
      const subjects = batch.subjects.map((subject) => subjectAttendance(school, batch, subject));
      return c.json({
        success: true,
        attendance_type,
        total_avg_class: String(average(school, batch)),
        total_classes: subjects.reduce((sum, subject) => sum + subject.total_classes, 0),
        subjects,
      });
    }
    // The average over the school days from the given number of calendar days ago, so 10 covers
    // fewer than ten school days if some of them were free.
    const since = (days: number) =>
      average(school, batch, schoolDays(school, dayText(daysFromNow(-days))));
    return c.json({
      success: true,
      attendance_type,
      total_no_working_days: schoolDays(school).length,
      attendances: {
        overall: average(school, batch),
        last_10_days: since(10),
        last_1_month: since(30),
        last_3_months: since(90),
      },
    });
  });

  members.get('/api/student_attendances/batch_students_attendance_list', staff, (c) => {
    const { school } = c.var;
    const { batch_id, date = dayText(new Date()), subject_id, class_timing_id } = c.req.query();
    const batch = school.batches.find(({ id }) => id === Number(batch_id));
    if (!batch || isNaN(Number(dateOf(date)))) return c.json({ success: false });
    if (!isSchoolDay(school, date)) return c.json({ error: 'There is no school that day.' }, 422);

    // Without a known subject_id there is no subject, and the whole class is listed instead of
    // those who take it.
    const subject = batch.subjects.find(({ id }) => id === Number(subject_id));
    const lesson = Number(class_timing_id) || undefined;
    // Without a period, an absence from any lesson of the day counts. Records of other classes may
    // remain here, but the lookup by student below ignores them.
    const absences = absencesOf(school).filter(
      (absence) =>
        absence.day === date && !absence.label && (!lesson || absence.class_timing_id === lesson),
    );
    const students = school.students
      .filter((student) => student.batch === batch && (!subject || takes(student, subject)))
      .map((student) => {
        // A student who is not eligible on this day stays in the list, but the absence lookup is
        // skipped, so absent is false and the student does not add to total_absentees.
        const eligible = isEligible(student, date);
        const absence = eligible
          ? absences.find((absence) => absence.student === student)
          : undefined;
        return {
          student_id: student.id,
          student_name: student.full_name,
          roll_number: student.roll_no,
          photo: student.profile_photo,
          eligible,
          absent: !!absence,
          attendance: absence && {
            forenoon: absence.forenoon,
            afternoon: absence.afternoon,
            reason: absence.reason,
          },
        };
      });
    const absentees = students.filter(({ absent }) => absent);
    // Any non-empty value of absentees shortens the list to the absent students. The two totals
    // stay the same either way.
    return c.json({
      success: true,
      date,
      batch_name: batch.full_name,
      total_student_count: students.length,
      total_absentees: absentees.length,
      students: listFor(school, c.req.query('absentees') ? absentees : students),
    });
  });
};
