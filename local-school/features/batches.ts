/*
 * Describes courses, classes, subjects and students to the app, along with the lessons that are
 * under way. The class lists are built by batchRecord, which joins the fixed data of a class with
 * its relation to the requesting employee and with the current lessons from lessonsToday. That
 * function and subjectRecord are exported, and take the school as an argument rather than a
 * request. Replies that include current lessons depend on the clock, so the same request can give
 * different results during a day.
 */
import { listFor, only, pageOf, type Feature } from '../feature.ts';
import { academicYearsOf, hourText, isTaughtBy, lessonsOn, type Lesson } from '../records/days.ts';
import type { Batch, Employee, Subject } from '../records/people.ts';
import { dayText } from '../records/samples.ts';
import type { School } from '../records/schools.ts';

/** The number of today's matching lessons, and the lessons that take place now. */
export function lessonsToday(school: School, matches: (lesson: Lesson) => boolean) {
  // Hours and minutes as text, such as 09:05. Comparing text works only while lesson times have
  // the same form with a leading zero, since 9:05 would sort after 10:00.
  const time = new Date().toTimeString().slice(0, 5);
  // Entries without a subject are free periods for this purpose and count neither in the total nor
  // among the current lessons.
  const lessons = lessonsOn(school, dayText(new Date())).filter(
    (lesson) => lesson.subjects.length && matches(lesson),
  );
  // The total covers the whole day, including lessons that are over. A lesson includes its start
  // but not its end: at 10:00, the one that ends at 10:00 is gone and the one that starts then is
  // listed. The times are compared before hourText formats them for display.
  return {
    total: lessons.length,
    periods: listFor(
      school,
      lessons
        .filter(({ start_time, end_time }) => start_time <= time && time < end_time)
        .map(({ batch, subject_name, classroom_name, start_time, end_time }) => ({
          subject_name,
          classroom_name,
          batch_full_name: batch.full_name,
          start_time: hourText(school, start_time),
          end_time: hourText(school, end_time),
        })),
    ),
  };
}

/**
 * The weekly number is counted from the timetable of the given class, so a subject without an
 * entry there gets 0.
 */
export const subjectRecord = (school: School, { timetable }: Batch, subject: Subject) => ({
  id: subject.id,
  name: subject.name,
  code: subject.code,
  max_weekly_classes: timetable.filter(({ subjects }) => subjects.includes(subject)).length,
  employees: listFor(
    school,
    subject.teachers.map(({ full_name, profile_photo }) => ({ full_name, profile_photo })),
  ),
});

/** Courses and classes, with their subjects and students. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  // The employee is the one who asks, so tutor and can_mark_attendance can differ between users
  // for the same class. Being the tutor does not set can_mark_attendance; that depends on
  // isTaughtBy alone.
  const batchRecord = (school: School, batch: Batch, employee?: Employee) => ({
    id: batch.id,
    name: batch.name,
    full_name: batch.full_name,
    course_id: batch.course.id,
    course_name: batch.course.course_name,
    tutor: batch.tutor === employee,
    can_mark_attendance: isTaughtBy(employee)(batch),
    total_students: school.students.filter((student) => student.batch === batch).length,
    total_subjects: batch.subjects.length,
    timetable_data: {
      timetable: batch.timetable.length > 0,
      ...lessonsToday(school, (lesson) => lesson.batch === batch),
    },
  });

  members.get('/api/academic_years', (c) => {
    const years = academicYearsOf(c.var.school).map(({ id, name, is_active }) => ({
      id,
      name,
      is_active,
    }));
    return c.json({ success: true, academic_years: listFor(c.var.school, years) });
  });

  members.get('/api/courses', staff, (c) =>
    c.json({ success: true, courses: c.var.school.courses, default_sorting_order: 'StudentName' }),
  );

  members.get('/api/employees/batches', staff, (c) => {
    const { school, account } = c.var;
    // A class belongs here if the employee is its tutor or teaches it; one who does both still
    // gets it once.
    const ownBatches = school.batches.filter(
      (batch) => batch.tutor === account.employee || isTaughtBy(account.employee)(batch),
    );
    // Judged from all own classes before paging, so the answer is the same on each page. A single
    // daily class is enough for Daily, and so is having no class; SubjectWise needs at least one
    // class and no daily one.
    const isDaily = ownBatches.some(({ attendance_type }) => attendance_type === 'Daily');
    const batches = pageOf(ownBatches, c.req.query('page'));
    return c.json({
      success: true,
      batches: batches.map((batch) => batchRecord(school, batch, account.employee)),
      attendance_type: isDaily || !ownBatches.length ? 'Daily' : 'SubjectWise',
      sort_order: 'StudentName',
    });
  });

  members.get('/api/batches/', staff, (c) => {
    const { school, account } = c.var;
    // A missing course_id becomes NaN, and the filter then keeps the classes of all courses.
    const course = Number(c.req.query('course_id'));
    const batches = school.batches.filter((batch) => !course || batch.course.id === course);
    // The first class speaks for the whole list. If the list is empty, the value is undefined and
    // JSON leaves the field out.
    return c.json({
      success: true,
      batches: batches.map((batch) => batchRecord(school, batch, account.employee)),
      attendance_type: batches[0]?.attendance_type,
      roll_no_enabled: '1',
    });
  });

  members.get('/api/batches/:id/subjects.json', staff, (c) => {
    const batch = c.var.school.batches.find(({ id }) => id === Number(c.req.param('id')));
    // An unknown class gives an empty list with success, not an error.
    const subjects =
      batch?.subjects.map((subject) => subjectRecord(c.var.school, batch, subject)) ?? [];
    return c.json({ success: true, subjects: listFor(c.var.school, subjects) });
  });

  members.get('/api/batches/:id/students.json', staff, (c) => {
    const { school } = c.var;
    const students = school.students.filter(({ batch }) => batch.id === Number(c.req.param('id')));
    // The page of 25 is cut before the mapping, so records are built only for the students that
    // are sent.
    return c.json({
      success: true,
      students: listFor(
        school,
        pageOf(students, c.req.query('page'), 25).map((student) => ({
          id: student.id,
          full_name: student.full_name,
          profile_photo: student.profile_photo,
          student_roll_number: student.roll_no,
        })),
      ),
    });
  });
};
