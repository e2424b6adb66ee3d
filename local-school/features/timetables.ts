/*
 * Sends weekly timetables and, for families, a summary of the student's class and a list of
 * subjects. For a timetable, the periods are chosen first, from one batch or from all lessons of a
 * teacher, and `timetableData` then sorts them into the school's days. Subjects that a student
 * doesn't take are left out of the count and the list, but not out of the batch's timetable.
 */
import { hourText, isTaughtBy } from '../records/days.ts';
import { listFor, only, type Feature } from '../feature.ts';
import { takes, type Batch, type Period } from '../records/people.ts';
import { attendanceOf } from '../records/attendance.ts';
import type { School } from '../records/schools.ts';
import { lessonsToday, subjectRecord } from './batches.ts';

/**
 * The index is the weekday number, with Sunday as 0, so the order matters.
 */
const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** One record for each day of the school's week, with its lessons and breaks. */
function timetableData(school: School, periods: (Period & { batch: Batch })[]) {
  // Without periods the reply is an empty list, not a week of empty days.
  if (!periods.length) return listFor(school, []);
  // A school day without lessons still gets its record. Start times are sorted as texts before
  // they are formatted, which needs two-digit hours: "08:00" comes before "10:00", but "8:00"
  // wouldn't. A period without subjects is a break.
  return school.weekdays.map((weekday) => ({
    day: WEEKDAYS[weekday],
    periods: listFor(
      school,
      periods
        .filter((period) => period.weekday === weekday)
        .sort((first, other) => first.start_time.localeCompare(other.start_time))
        .map(({ batch, subjects, subject_name, start_time, end_time }) => ({
          is_break: !subjects.length,
          subject_name,
          batch_name: batch.name,
          batch_full_name: batch.full_name,
          start_time: hourText(school, start_time),
          end_time: hourText(school, end_time),
          employee_data: subjects.flatMap(({ teachers }) =>
            teachers.map(({ full_name }) => ({ employee_name: full_name })),
          ),
        })),
    ),
  }));
}

/**
 * Copies each period and adds its batch, so periods of several batches can be mixed and still show
 * their class.
 */
const periodsOf = (batch: Batch) => batch.timetable.map((period) => ({ ...period, batch }));

/** Timetables, and an overview of the student's class. */
export const feature: Feature = ({ members }) => {
  const family = only(({ role }) => role !== 'employee');

  members.get('/api/timetables.json', (c) => {
    const { school, account, studentId } = c.var;
    const batchId = Number(c.req.query('batch_id'));
    // Employees can ask for any batch of the school. For others the query is ignored and the
    // student's own batch is used.
    const batch =
      account.role === 'employee'
        ? school.batches.find(({ id }) => id === batchId)
        : school.students.find(({ id }) => id === studentId)?.batch;
    // An employee who sends no batch id has NaN above, finds no batch and gets the lessons they
    // teach in all batches.
    const periods = batch
      ? periodsOf(batch)
      : school.batches.flatMap(periodsOf).filter(isTaughtBy(account.employee));
    return c.json({ success: true, timetable_data: timetableData(school, periods) });
  });

  members.get('/api/students/batch', family, (c) => {
    const { school, studentId } = c.var;
    const student = school.students.find(({ id }) => id === studentId)!;
    return c.json({
      success: true,
      attendances: { percentage: attendanceOf(school, student).percentage },
      timetables: lessonsToday(school, ({ batch }) => batch === student.batch),
      total_subjects: student.batch.subjects.filter((subject) => takes(student, subject)).length,
    });
  });

  members.get('/api/students/:id/subjects.json', family, (c) => {
    const { school, account } = c.var;
    // Searches all students of the account, so a guardian can ask for each child and not just the
    // one of the session.
    const student = account.students.find(({ id }) => id === Number(c.req.param('id')));
    if (!student) return c.json({ error: 'not allowed' }, 403);
    const subjects = student.batch.subjects
      .filter((subject) => takes(student, subject))
      .map((subject) => subjectRecord(school, student.batch, subject));
    return c.json({ success: true, subjects: listFor(school, subjects) });
  });
};
