/*
 * Reports what happened to assignments, as a readable log for staff and as counts for charts. Both
 * the log and the daily counts start from eventsFor, which picks the visible assignments that
 * match the query and puts their events in one list. The statistics share the path
 * /api/assignments with the ordinary list: this handler acts only if statistics_enabled is set and
 * otherwise passes the request on. Times are compared as text, which works because they begin with
 * year, month and day.
 */
import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import {
  assignmentsOf,
  isPublished,
  maySee,
  typeOf,
  type AssignmentEvent,
} from '../records/assignments.ts';
import { academicYearsOf } from '../records/days.ts';
import { daysFromNow, dayText } from '../records/samples.ts';

/**
 * Each text stands between a name and a title in the log. The type demands one for every kind of
 * event, so a new kind needs an entry in both languages.
 */
const TEXTS: Record<string, Record<AssignmentEvent['kind'], string>> = {
  en: {
    published: 'published',
    unpublished: 'took back',
    completed: 'marked as complete',
    answered: 'answered',
    accepted: 'accepted an answer to',
    rejected: 'rejected an answer to',
  },
  ar: {
    published: 'نشر',
    unpublished: 'ألغى نشر',
    completed: 'أنهى',
    answered: 'أجاب عن',
    accepted: 'قبل إجابة عن',
    rejected: 'رفض إجابة عن',
  },
};

/** A stored time with the server's time zone. */
function withOffset(time: string): string {
  // The built-in offset is positive to the west of Greenwich, so the sign is turned: five and a
  // half hours east gives -330 and becomes 330. Asking at the stored time itself gets daylight
  // saving right.
  const minutes = -new Date(time).getTimezoneOffset();
  const twoDigits = (part: number) => String(Math.trunc(Math.abs(part))).padStart(2, '0');
  // 330 minutes become "+05:30", and -210 become "-03:30". The sign is written once, so twoDigits
  // works with absolute values.
  return `${time.replace(' ', 'T')}${minutes < 0 ? '-' : '+'}${twoDigits(minutes / 60)}:${twoDigits(minutes % 60)}`;
}

/** The events of all assignments that match the query. The newest come first. */
function eventsFor(c: SchoolContext) {
  const { batch_id, assignment_id } = c.req.query();
  // The query can name several subjects. None at all means every subject.
  const subjects = (c.req.queries('subject_id') ?? []).map(Number);
  // Each event is copied and given its assignment, so neither the copy nor the sort touches the
  // stored lists.
  return assignmentsOf(c.var.school)
    .filter(
      (assignment) =>
        maySee(c.var, assignment) &&
        (!subjects.length || subjects.includes(assignment.subject.id)) &&
        (!batch_id || assignment.batch.id === Number(batch_id)) &&
        (!assignment_id || assignment.id === Number(assignment_id)),
    )
    .flatMap((assignment) => assignment.events.map((event) => ({ ...event, assignment })))
    .sort((a, b) => (a.at < b.at ? 1 : -1));
}

/** The log of the assignments, and their statistics. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  members.get('/api/assignment_logs', staff, (c) => {
    const { student_id, start_date = '', end_date = '9999', locale, page } = c.req.query();
    // The query's locale goes before the school's, and a language without texts falls back to
    // English.
    const texts = TEXTS[locale ?? c.var.school.locale] ?? TEXTS['en'];
    // The defaults '' and '9999' let every date through. The end is compared with the day alone,
    // because "2024-03-05 16:30" is greater than "2024-03-05" and the last day would drop out. If
    // an employee acted on a student's answer, the student follows in brackets.
    const logs = eventsFor(c)
      .filter(
        ({ student, at }) =>
          (!student_id || student?.id === Number(student_id)) &&
          at >= start_date &&
          at.slice(0, 10) <= end_date,
      )
      .map(({ kind, employee, student, at, assignment }) => ({
        log_text: [
          (employee ?? student)?.full_name,
          texts[kind],
          `"${assignment.title}"`,
          employee && student ? `(${student.full_name})` : '',
        ].join(' '),
        created_at: withOffset(at),
      }));
    return c.json({ assignment_logs: listFor(c.var.school, pageOf(logs, page, 20)) });
  });

  members.get('/api/assignments', (c, next) => {
    const { statistics_enabled, statistics_type, academic_year_id, date_range } = c.req.query();
    // The ordinary list has the opposite check, so exactly one of the two handlers answers,
    // whichever is registered first.
    if (!statistics_enabled) return next();
    const { school } = c.var;
    const year = academicYearsOf(school).find(({ id }) => id === Number(academic_year_id));
    const types = c.req.queries('submission_type') ?? [];
    const employees = (c.req.queries('employee_id') ?? []).map(Number);
    // A missing or unknown year leaves everything in. The last day is compared without its time,
    // so it counts in full.
    const isOfYear = (at: string) =>
      !year || (at >= year.start_date && at.slice(0, 10) <= year.end_date);

    if (statistics_type === 'overview') {
      // Counts assignments and not events. One that has never been assigned has no date and is
      // treated as today's.
      const counted = assignmentsOf(school).filter(
        (assignment) =>
          maySee(c.var, assignment) &&
          isOfYear(assignment.assigned_date ?? dayText(new Date())) &&
          (!types.length || types.includes(typeOf(assignment))),
      );
      return c.json({
        success: true,
        statistics: {
          total: counted.length,
          published: counted.filter(isPublished).length,
          completed: counted.filter(({ is_completed }) => is_completed).length,
        },
      });
    }

    const first = c.req.query('start_date')?.slice(0, 10);
    const last = c.req.query('end_date')?.slice(0, 10) ?? dayText(new Date());
    // Without dates or a date_range this goes back 7 days, which makes 8 entries, as today is
    // included.
    const start = first ?? dayText(daysFromNow(-Number(date_range ?? 7)));
    // Events that only a student caused have no employee. They get 0 and drop out as soon as the
    // query names employees.
    const events = eventsFor(c).filter(
      ({ at, employee, assignment }) =>
        isOfYear(at) &&
        (!types.length || types.includes(typeOf(assignment))) &&
        (!employees.length || employees.includes(employee?.id ?? 0)),
    );
    const statistics: Record<string, object> = {};
    // Noon keeps the date right when the clocks change, and setDate carries on over the end of a
    // month. Days without events are included with zeros, so a chart has no gaps.
    for (
      const day = new Date(`${start}T12:00`);
      dayText(day) <= last;
      day.setDate(day.getDate() + 1)
    ) {
      const count = (kind: string) =>
        events.filter((event) => event.kind === kind && event.at.startsWith(dayText(day))).length;
      const label = day.toLocaleDateString('en-GB', { day: '2-digit', month: 'short' });
      statistics[label] = {
        completed_assignments: count('completed'),
        published_assignments: count('published'),
      };
    }
    return c.json({ success: true, statistics });
  });
};
