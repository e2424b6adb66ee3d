/*
 * Answers one report path in two shapes: with a start date it lists the student's absences,
 * without one it sends totals. The batch's attendance type splits each shape again, into whole
 * days or single lessons. For single lessons, `periodsOf` joins a day's lessons with the absences,
 * and both the list of leave dates and the averages per subject are counted from its `reason`
 * fields.
 */
import { hourText, lessonsOn, schoolDays } from '../records/days.ts';
import { listFor, type Feature } from '../feature.ts';
import { takes, type Student } from '../records/people.ts';
import { absencesOf, attendanceOf } from '../records/attendance.ts';
import type { School } from '../records/schools.ts';

/**
 * An absence without a label counts, because undefined differs from 'Late'.
 */
const isAbsence = ({ label }: { label?: { attendance_type: string } }) =>
  label?.attendance_type !== 'Late';

/** The student's lessons on a day. If the student was present, `reason` is null. */
function periodsOf(school: School, student: Student, day: string) {
  const absences = absencesOf(school).filter(
    (absence) => absence.student === student && absence.day === day && isAbsence(absence),
  );
  // A lesson can hold several subjects. Each one that the student takes becomes a period of its
  // own, and a lesson with none of them disappears.
  return lessonsOn(school, day)
    .filter(({ batch }) => batch === student.batch)
    .flatMap((lesson) =>
      lesson.subjects
        .filter((subject) => takes(student, subject))
        .map((subject) => {
          const teachers = subject.teachers.map(({ id, full_name }) => ({
            employee_id: id,
            employee_name: full_name,
          }));
          // Absences are matched by `class_timing_id`, so all subjects of one lesson share the
          // reason. `??` keeps an empty reason as it is, and the lesson still counts as missed.
          return {
            start_time: hourText(school, lesson.start_time),
            end_time: hourText(school, lesson.end_time),
            subject_name: subject.name,
            reason:
              absences.find((absence) => absence.class_timing_id === lesson.class_timing_id)
                ?.reason ?? null,
            // Only several teachers are sent as a list. A single teacher is an object.
            employee_data: teachers.length > 1 ? teachers : teachers[0],
          };
        }),
    );
}

/** The attendance of a student, for the student and the guardians. */
export const feature: Feature = ({ members }) => {
  members.get('/api/student_attendances/reports.json', (c) => {
    const { school, studentId } = c.var;
    const { student_id, start_date, end_date } = c.req.query();
    const student = school.students.find(({ id }) => id === studentId);
    // The student in the query must be the one of the session. A missing `student_id` becomes NaN
    // and is refused too.
    if (!student || Number(student_id) !== studentId) return c.json({ error: 'not allowed' }, 403);
    const { attendance_type } = student.batch;
    const isDaily = attendance_type === 'Daily';
    const days = schoolDays(school, start_date, end_date);

    // An end date alone doesn't lead here: the request then gets totals up to that date.
    if (start_date) {
      const absences = absencesOf(school)
        .filter(
          (absence) =>
            absence.student === student && isAbsence(absence) && days.includes(absence.day),
        )
        .sort((a, b) => b.day.localeCompare(a.day));
      if (isDaily) {
        const absents = absences.map(({ day, reason, forenoon, afternoon }) => ({
          attendance_date: day,
          reason,
          forenoon,
          afternoon,
        }));
        return c.json({ success: true, attendance_type, absents: listFor(school, absents) });
      }
      // Several missed lessons on one day make one entry. The Set keeps the order of first
      // appearance, so the latest day stays first. With 2 of 6 lessons missed, `total_leaves` is 2
      // and `total_periods` is 6.
      const leave_dates = [...new Set(absences.map(({ day }) => day))].map((date) => {
        const period_data = periodsOf(school, student, date);
        return {
          date,
          total_leaves: period_data.filter(({ reason }) => reason !== null).length,
          total_periods: period_data.length,
          period_data,
        };
      });
      return c.json({ success: true, attendance_type, leave_dates: listFor(school, leave_dates) });
    }

    const { total, missed } = attendanceOf(school, student);
    // Without school days both ends are undefined and drop out of the reply.
    const range = { start_date: days[0], end_date: days.at(-1) };
    const totals = { success: true, attendance_type, ...range, total_leaves: String(missed) };
    if (isDaily) return c.json({ ...totals, total_working_days: total });
    // Lessons of all days are gathered once, then each subject picks its own by name.
    const lessons = days.flatMap((day) => periodsOf(school, student, day));
    const subjects = student.batch.subjects
      .filter((subject) => takes(student, subject))
      .map(({ name }) => {
        const own = lessons.filter(({ subject_name }) => subject_name === name);
        const present = own.filter(({ reason }) => reason === null).length;
        // The factor 1000 and the division by 10 keep one decimal: 17 of 18 gives 944.4, rounded
        // to 944, so 94.4. A subject without lessons gets 100, as 0 / 0 would be NaN.
        return {
          subject_name: name,
          total_classes: own.length,
          average_attendance: own.length ? Math.round((present / own.length) * 1000) / 10 : 100,
        };
      });
    return c.json({ ...totals, total_working_hours: total, subjects });
  });
};
