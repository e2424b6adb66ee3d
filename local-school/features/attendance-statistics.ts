/*
 * Answers requests for daily attendance figures of students and employees, as bare counts or as
 * paged lists with names. The attendance reports first parse the requested date, then check that
 * it is a school day, and only then count; either failure ends the request with an error reply.
 * Student figures come from absenteesOn, which sorts the day's records into absent and late, and
 * employee figures come from staffOn, which reads leaves instead. Both helpers take an optional
 * filter, a class or a department. Nothing is stored here.
 */
import { listFor, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { absencesOf } from '../records/attendance.ts';
import { isSchoolDay } from '../records/days.ts';
import { employeesAway } from '../records/leave.ts';
import type { Student } from '../records/people.ts';
import { dayText } from '../records/samples.ts';
import type { School } from '../records/schools.ts';
import { head, pagination, parseDay, UNREADABLE } from '../statistics.ts';

/** The absent students with the part of the day that they missed, and the number of late students. */
function absenteesOn(school: School, day: string, batch?: number) {
  // Without a batch, or with 0 or NaN, the filter lets the records of the whole school through.
  const ofDay = absencesOf(school).filter(
    ({ student, ...absence }) => absence.day === day && (!batch || student.batch.id === batch),
  );
  // Keyed by student, so someone with several records that day, such as one for each missed
  // lesson, is listed once, and the last record decides the session. Equal halves mean the full
  // day: this covers both set to true as well as both left undefined.
  const absent = new Map<Student, string>();
  for (const { student, forenoon, afternoon, label } of ofDay)
    if (label?.attendance_type !== 'Late')
      absent.set(
        student,
        forenoon === afternoon ? 'full_day' : forenoon ? 'forenoon' : 'afternoon',
      );
  // Students already in the absent map are left out, so a student who was late for one lesson and
  // absent from another counts as absent only. The set counts a student once, however many late
  // records there are.
  const late = new Set(
    ofDay.map(({ student }) => student).filter((student) => !absent.has(student)),
  );
  return { absent: [...absent], late: late.size };
}

/** Attendance reports for the head of the school. */
export const feature: Feature = ({ members }) => {
  const noSchoolDay = { error: 'AttendanceStatisticsQuery::InvalidStatistics' };

  members.get('/api/employee_departments', head, (c) =>
    c.json({ success: true, data: listFor(c.var.school, c.var.school.departments) }),
  );

  members.get('/api/analytics/student_attendance', head, (c) => {
    const { school } = c.var;
    const day = parseDay(c.req.query('date'));
    // A missing batch_id becomes NaN, which is falsy and therefore selects all classes here and in
    // absenteesOn.
    const batch = Number(c.req.query('batch_id'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(school, day)) return c.json(noSchoolDay, 500);
    // Two different days are counted: absent_count is for the requested date, while
    // todays_absentees is for the current date whatever was requested.
    const statistics = {
      batch_count: school.batches.length,
      students_count: school.students.filter((student) => !batch || student.batch.id === batch)
        .length,
      absent_count: absenteesOn(school, day, batch).absent.length,
      todays_absentees: absenteesOn(school, dayText(new Date()), batch).absent.length,
    };
    return c.json({ success: 1, data: { statistics } });
  });

  members.get('/api/student_attendances/statistics_report', head, (c) => {
    const { school } = c.var;
    const day = parseDay(c.req.query('date'));
    const batch = Number(c.req.query('batch_id'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(school, day)) return c.json(noSchoolDay, 500);
    const { absent, late } = absenteesOn(school, day, batch);
    // Inside this callback, batch is the student's class and hides the numeric filter of the same
    // name outside.
    const rows = absent.map(([{ admission_no, full_name, batch }, session]) => ({
      admission_no,
      student_name: full_name,
      session,
      batch_name: batch.full_name,
    }));
    // The totals come from the full rows, not from the page that is sent. The page size of 20 goes
    // to pageOf and to pagination, so both must change together.
    return c.json({
      success: true,
      data: listFor(school, pageOf(rows, c.req.query('page'), 20)),
      statistics: {
        students_count: school.students.filter((student) => !batch || student.batch.id === batch)
          .length,
        late_count: late,
        absent_count: rows.length,
      },
      pagination: pagination(rows, 20),
    });
  });

  /** The number of employees, and the leaves of those who are away: for one department or for all. */
  const staffOn = (c: SchoolContext, day: string) => {
    // A missing department_id becomes NaN, and isIncluded then accepts every employee.
    const department = Number(c.req.query('department_id'));
    const isIncluded = (employee: School['employees'][number]) =>
      !department || employee.department.id === department;
    // The same test filters the staff and the leaves, so both figures refer to the same group of
    // people.
    return {
      employees_count: c.var.school.employees.filter(isIncluded).length,
      away: employeesAway(c.var.school, day).filter(({ employee }) => isIncluded(employee)),
    };
  };

  members.get('/api/analytics/employee_attendance', head, (c) => {
    const day = parseDay(c.req.query('date'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(c.var.school, day)) return c.json(noSchoolDay, 500);
    const { employees_count, away } = staffOn(c, day);
    // As in the student figures, absent_count follows the requested date and todays_absentees the
    // current one, which needs a second call of staffOn.
    const statistics = {
      department_count: c.var.school.departments.length,
      employees_count,
      absent_count: away.length,
      todays_absentees: staffOn(c, dayText(new Date())).away.length,
    };
    return c.json({ success: true, data: { statistics } });
  });

  members.get('/api/employee_attendances/statistics_report', head, (c) => {
    const day = parseDay(c.req.query('date'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(c.var.school, day)) return c.json(noSchoolDay, 500);
    const { employees_count, away } = staffOn(c, day);
    // One row stands for one leave, not for one employee, so absent_count below is the number of
    // leaves in effect that day.
    const rows = away.map(({ employee, type, half_day }) => ({
      employee_name: employee.full_name,
      department_name: employee.department.name,
      leave_type: type.name,
      attendance_type: half_day ? 'half_day' : 'full_day',
    }));
    return c.json({
      success: true,
      data: listFor(c.var.school, pageOf(rows, c.req.query('page'), 20)),
      statistics: { employees_count, absent_count: rows.length },
      pagination: pagination(rows, 20),
    });
  });
};
