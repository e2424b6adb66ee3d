import { daysFromNow, dayText, only, type Feature, type SchoolContext } from '../feature.ts';
import type { Batch, Employee } from '../people.ts';
import type { Account, School } from '../schools.ts';
import { calendarOf } from './events.ts';

/** How many lessons the day has, and the one that is on. */
function timetables(batches: Batch[], teacher?: Employee) {
  const now = new Date();
  const time = now.toTimeString().slice(0, 5);
  const lessons = batches
    .flatMap((batch) => batch.timetable.map((period) => ({ ...period, batch })))
    .filter(({ weekday }) => weekday === now.getDay())
    .filter(({ subjects }) =>
      subjects.some(({ teachers }) => !teacher || teachers.includes(teacher)),
    );
  return {
    total: lessons.length,
    periods: lessons
      .filter(({ start_time, end_time }) => start_time <= time && time < end_time)
      .map(({ batch, subject_name, subjects, start_time, end_time }) => ({
        subject_name,
        batch_full_name: batch.full_name,
        start_time,
        end_time,
        employee_data: subjects
          .flatMap(({ teachers }) => teachers)
          .map(({ full_name }) => ({ employee_name: full_name })),
      })),
  };
}

/** What the calendar holds for the next ten days. */
function upcomingEvents(school: School, account: Account) {
  const [first, last] = [dayText(new Date()), dayText(daysFromNow(10))];
  const entries = calendarOf(school).filter(
    ({ date, data }) =>
      date >= first && date <= last && !(account.role === 'employee' && data.event_type === 'fees'),
  );
  return { total: entries.length, events: entries.slice(0, 3).map(({ data }) => data) };
}

/** What every home screen is told: only what is there for the user. */
const common = (c: SchoolContext) => ({
  notification_settings: true,
  events: upcomingEvents(c.var.school, c.var.account),
  news: {},
  library: {},
  transport: true,
  // New since the last visit.
  gallery: c.req.query('gallery_last_accessed_at') ? true : 2,
});

const open = { access: true, enabled: true };

/** The home screen: what is there for a user, and what waits for him. */
export const feature: Feature = ({ members }) => {
  members.get(
    '/api/employees/dashboard',
    only(({ role }) => role === 'employee'),
    (c) => {
      const { account, school } = c.var;
      const isHead = account.rights.includes('administrator');
      const teaches = isHead || !account.rights.includes('gate');
      return c.json({
        success: true,
        full_name: account.full_name,
        ...common(c),
        student_attendance: teaches,
        ...(teaches && {
          timetables: timetables(school.batches, account.employee),
          assignment: {},
          assignment_logs: {},
          gradebook: {},
        }),
        ...(isHead && { leave_requests: { pending_count: 2 }, admin_reports: {} }),
        ...(account.rights.includes('gate') && { gate_management: {} }),
        links: {
          transport: open,
          my_leaves: open,
          library: teaches
            ? open
            : {
                access: true,
                enabled: false,
                disabled_reason: 'The library is closed for stocktaking until Monday.',
              },
        },
      });
    },
  );

  members.get(
    '/api/students/dashboard',
    only(({ role }) => role !== 'employee'),
    (c) => {
      const student = c.var.account.students.find(({ id }) => id === c.var.studentId)!;
      return c.json({
        ...common(c),
        timetables: timetables([student.batch]),
        attendances: {},
        my_subjects: {},
        assignment: {},
        gradebook: {},
        online_exam: {},
        student_documents: {},
        // Sisters and brothers differ, so that a mix-up on the screen shows.
        fees: student.id % 2 ? 2 : 0,
        links: {
          fees: open,
          transport: { access: student.id % 2 === 1, enabled: true },
          online_exam_results: open,
        },
      });
    },
  );

  members.post('/api/mobile_devices', (c) => c.json({ success: true }));
  members.delete('/api/mobile_devices/:id', (c) => c.json({ success: true }));
};
