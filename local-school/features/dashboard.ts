/*
 * Builds the home screens for employees and for families from the day's lessons, the calendar and
 * the other records. Both replies start from the same common features and then add keys by rights
 * or role. Since the app hides what is missing, a feature is switched off by leaving out its key.
 */
import { listFor, only, type Feature, type SchoolContext } from '../feature.ts';
import { lessonsToday } from './batches.ts';
import { calendarFor } from '../records/calendar.ts';
import { isTaughtBy } from '../records/days.ts';
import { dueOf, feesOf } from '../records/fees.ts';
import { isOpen, leavesOf } from '../records/leave.ts';
import { daysFromNow, dayText } from '../records/samples.ts';

/** The calendar's entries for the next ten days. */
function upcomingEvents(c: SchoolContext) {
  // Days are compared as texts, which needs a year-first form with leading zeros. Both ends count,
  // so today and the tenth day from now are included.
  const [first, last] = [dayText(new Date()), dayText(daysFromNow(10))];
  const entries = calendarFor(c.var.school, c.var.studentId).filter(
    ({ date }) => date >= first && date <= last,
  );
  // `total` counts all entries in the period, while the list carries only the first three: with 7
  // entries the app gets 7 and three events.
  return {
    total: entries.length,
    events: listFor(
      c.var.school,
      entries.slice(0, 3).map(({ data }) => data),
    ),
  };
}

/** The features that all users have. The app hides features that are missing in the reply. */
const common = (c: SchoolContext) => ({
  notification_settings: true,
  events: upcomingEvents(c),
  news: {},
  library: {},
  transport: true,
  // The number of new albums, or true if there are none since the user's last visit.
  gallery: c.req.query('gallery_last_accessed_at') ? true : 2,
});

const available = { access: true, enabled: true };

/** The home screen: the user's features, lessons and events. */
export const feature: Feature = ({ members }) => {
  members.get(
    '/api/employees/dashboard',
    only(({ role }) => role === 'employee'),
    (c) => {
      const { account, school } = c.var;
      const isHead = account.rights.includes('administrator');
      // Staff with the `gate` right don't teach, unless they are also administrators. An
      // administrator with that right gets both the teaching features and the gate.
      const teaches = isHead || !account.rights.includes('gate');
      // Spreading `false` adds no keys, so an employee without a right gets no trace of the
      // feature. `student_attendance` differs: it is there for all employees, as true or false.
      return c.json({
        success: true,
        full_name: account.full_name,
        ...common(c),
        student_attendance: teaches,
        ...(teaches && {
          timetables: lessonsToday(school, isTaughtBy(account.employee)),
          assignment: {},
          assignment_logs: {},
          gradebook: {},
        }),
        ...(isHead && {
          leave_requests: {
            pending_count: leavesOf(school).filter(isOpen).length,
          },
          admin_reports: {},
        }),
        ...(account.rights.includes('gate') && { gate_management: {} }),
        links: {
          transport: available,
          my_leaves: available,
          library: teaches
            ? available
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
      // `studentId` has to belong to the account, or reading `student.batch` below throws.
      // Students and batches are compared as objects, not by id, so the records must share the
      // same instances.
      const student = c.var.account.students.find(({ id }) => id === c.var.studentId)!;
      return c.json({
        ...common(c),
        timetables: lessonsToday(c.var.school, ({ batch }) => batch === student.batch),
        attendances: {},
        my_subjects: {},
        assignment: {},
        online_exam: {},
        student_documents: {},
        fees: feesOf(c.var.school).filter((fee) => fee.student === student && dueOf(fee)).length,
        links: {
          fees: available,
          transport: available,
          online_exam_results: available,
        },
      });
    },
  );

  // The app can register and remove its device here, but nothing is stored.
  members.post('/api/mobile_devices', (c) => c.json({}));
  members.delete('/api/mobile_devices/:id', (c) => c.json({}));
};
