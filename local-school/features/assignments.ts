import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { DETAILS, filesAfter, schemaFor, type SentFile } from '../records/assignment-forms.ts';
import {
  assignmentsOf,
  findAssignment,
  isHead,
  isPublished,
  learnersOf,
  log,
  mayChange,
  maySee,
  teaches,
  typeOf,
  type Assignment,
} from '../records/assignments.ts';
import { notify } from '../records/notifications.ts';
import { takes } from '../records/people.ts';
import { timeText } from '../records/samples.ts';
import type { Account, School } from '../records/schools.ts';

/** What the form of an assignment sends; fields that are switched off are missing. */
type SentAssignment = Partial<Omit<Assignment, 'attachments' | 'students'>> & {
  subject_id: number;
  student_ids: number[];
  attachments?: SentFile[];
  additional_details?: string[];
};

function objectionsTo({ duedate, scheduled_at }: SentAssignment): string[] {
  // West of here, the phone's clock is behind.
  const now = timeText(new Date(Date.now() - 12 * 3_600_000));
  const [due, out] = [duedate, scheduled_at].map((time) => time?.replace('T', ' '));
  return [
    ...(due && due < now ? ['The due date has passed.'] : []),
    ...(due && out && due < out ? ['It would be published after its due date.'] : []),
  ];
}

function write(school: School, assignment: Assignment, sent: SentAssignment): void {
  const { subject_id: _, student_ids, attachments, additional_details, ...values } = sent;
  const off = {
    duedate: null,
    late_submission: false,
    scheduled_at: null,
    // Answers have been written and evaluated by these.
    ...(!assignment.answers.length && {
      enable_submission: false,
      is_online: null,
      enable_evaluation: false,
      evaluation_type: null,
      maximum_mark: null,
    }),
  };
  const details = DETAILS.toSorted((a, b) => a.priority - b.priority);
  Object.assign(assignment, off, values, {
    duedate: values.duedate?.replace('T', ' ') ?? null,
    scheduled_at: values.scheduled_at?.replace('T', ' ') ?? null,
    students: learnersOf(school, assignment.subject).filter(({ id }) => student_ids.includes(id)),
    attachments: filesAfter(school, assignment.attachments, attachments),
    details: Object.fromEntries((additional_details ?? []).map((text, i) => [details[i].id, text])),
  });
}

function announce(school: School, assignment: Assignment, account: Account): void {
  assignment.assigned_date = timeText(new Date());
  log(assignment, 'published', account);
  notify(school, assignment.students, {
    initiator: assignment.subject.name,
    content: 'has a new assignment for you',
  });
}

/** Assignments. Families see those that are published. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const find = (c: SchoolContext) => findAssignment(c.var, c.req.param('id'));

  const ownAnswers = ({ account, studentId }: SchoolContext['var'], { answers }: Assignment) =>
    account.role === 'employee' ? [] : answers.filter(({ student }) => student.id === studentId);

  const rowOf = (c: SchoolContext, assignment: Assignment) => {
    const { subject, batch, enable_submission, is_online, answers } = assignment;
    const isStaff = c.var.account.role === 'employee';
    return {
      id: assignment.id,
      title: assignment.title,
      subject: { id: subject.id, name: subject.name, batch_name: batch.full_name },
      duedate: assignment.duedate,
      is_online,
      submission_status: enable_submission ? 'submission' : 'no_submission',
      ...(isStaff
        ? {
            is_published: isPublished(assignment),
            is_completed: assignment.is_completed,
            schedule_publish: assignment.schedule_publish,
            scheduled_at: assignment.scheduled_at,
            new_answers: answers.filter(({ status }) => status === 0).length,
          }
        : { status: ownAnswers(c.var, assignment)[0]?.status ?? null }),
    };
  };

  const recordOf = (c: SchoolContext, assignment: Assignment) => {
    const { school, account } = c.var;
    const { answers, batch: _, subject, details, events: __, ...values } = assignment;
    const rights = ['edit', 'update', 'destroy', 'complete', 'unpublish'];
    return {
      ...values,
      subject: { id: subject.id, name: subject.name },
      is_published: isPublished(assignment),
      total_answers: answers.length,
      attachments: listFor(school, assignment.attachments),
      students: assignment.students.map((student) => ({
        id: student.id,
        full_name: student.full_name,
        admission_no: student.admission_no,
        photo_url: student.profile_photo,
      })),
      assignment_additional_details: listFor(
        school,
        school.client_id === 'hilltop'
          ? []
          : DETAILS.map((detail) => ({ ...detail, additional_info: details[detail.id] ?? null })),
      ),
      assignment_answers: listFor(
        school,
        ownAnswers(c.var, assignment).map(({ id }) => ({ id })),
      ),
      privileges: listFor(school, mayChange(school, account, assignment) ? rights : []),
    };
  };

  members.get('/api/assignments', (c, next) => {
    if (c.req.query('statistics_enabled')) return next();
    const { school, account } = c.var;
    const all = (name: string) => c.req.queries(name) ?? [];
    const subjects = all('subject_id[]').map(Number);
    const batch = Number(c.req.query('batch_id'));
    const types = all('submission_type');
    const states = all('status[]');
    const seesAll = isHead(account) || account.employee === school.employees[1];
    const stateOf = (assignment: Assignment) => {
      const [answer] = ownAnswers(c.var, assignment);
      return answer ? String(answer.status || 'answered').toLowerCase() : 'unanswered';
    };
    const shown = assignmentsOf(school).filter(
      (one) =>
        maySee(c.var, one) &&
        (account.role !== 'employee' ||
          (seesAll && c.req.query('scope') === 'all') ||
          teaches(school, account, one.subject)) &&
        (!subjects.length || subjects.includes(one.subject.id)) &&
        (!batch || one.batch.id === batch) &&
        (!types.length || types.includes(typeOf(one))) &&
        (!states.length || states.includes(stateOf(one))),
    );
    const roles = isHead(account) ? ['admin'] : seesAll ? ['assignments_view'] : [];
    return c.json({
      success: true,
      assignments: listFor(
        school,
        pageOf(shown, c.req.query('page')).map((one) => rowOf(c, one)),
      ),
      per_page: 10,
      ...(account.role === 'employee' && {
        privileges: { roles: listFor(school, roles), actions: ['index', 'new', 'create'] },
        show_reports: seesAll,
      }),
    });
  });

  members.get('/api/employees/subjects', staff, (c) => {
    const { school, account } = c.var;
    const subjects = school.batches.flatMap((batch) =>
      batch.subjects
        .filter((subject) => teaches(school, account, subject))
        .map(({ id, name }) => ({ id, name, batch_name: batch.full_name })),
    );
    return c.json({ success: true, subjects: listFor(school, subjects) });
  });

  members.get('/api/students/:student{[0-9]+}/subjects', (c) => {
    const student = c.var.school.students.find(({ id }) => id === Number(c.req.param('student')));
    if (!student || student.id !== c.var.studentId) return c.json({ error: 'not allowed' }, 403);
    const { batch } = student;
    const subjects = batch.subjects.filter((subject) => takes(student, subject));
    return c.json({
      success: true,
      subjects: subjects.map(({ id, name }) => ({ id, name, batch_name: batch.full_name })),
    });
  });

  members.get('/api/assignments/new', staff, (c) => {
    const { school } = c.var;
    const subject = school.batches
      .flatMap(({ subjects }) => subjects)
      .find(({ id }) => id === Number(c.req.query('subject_id')));
    if (!subject) return c.json({ success: false });
    const students = learnersOf(school, subject).map(({ id, full_name, admission_no }) => ({
      id,
      full_name,
      admission_no,
    }));
    return c.json({
      success: true,
      schema: schemaFor(school),
      data: { students: listFor(school, students) },
    });
  });

  members.post('/api/assignments', staff, async (c) => {
    const { school, account } = c.var;
    const { assignment: sent } = await c.req.json<{ assignment: SentAssignment }>();
    const batch = school.batches.find(({ subjects }) =>
      subjects.some(({ id }) => id === sent.subject_id),
    );
    const subject = batch?.subjects.find(({ id }) => id === sent.subject_id);
    if (!batch || !subject || !(isHead(account) || teaches(school, account, subject)))
      return c.json({ error: 'not allowed' }, 403);
    const objections = objectionsTo(sent);
    if (objections.length) return c.json({ success: false, errors: { base: objections } });
    const all = assignmentsOf(school);
    const assignment = {
      id: Math.max(...all.map(({ id }) => id)) + 1,
      batch,
      subject,
      attachments: [],
      is_completed: false,
      assigned_date: null,
      answers: [],
      events: [],
    } as unknown as Assignment;
    write(school, assignment, sent);
    if (assignment.is_published) announce(school, assignment, account);
    all.unshift(assignment);
    const { id, privileges } = recordOf(c, assignment);
    // Older servers misspell it.
    const flag = school.client_id === 'hilltop' ? 'sucess' : 'success';
    return c.json({ [flag]: true, assignment: { id, privileges } });
  });

  members.get('/api/assignments/:id{[0-9]+}', (c) => {
    const assignment = find(c);
    if (!assignment) return c.json({ success: false });
    return c.json({
      success: true,
      assignment: recordOf(c, assignment),
      ...(assignment.enable_comments && { comment_section: { id: assignment.id } }),
    });
  });

  members.get('/api/assignments/:id{[0-9]+}/edit', staff, (c) => {
    const { school, account } = c.var;
    const assignment = find(c);
    if (!assignment || !mayChange(school, account, assignment))
      return c.json({ error: 'not allowed' }, 403);
    const record = {
      ...recordOf(c, assignment),
      subject_id: assignment.subject.id,
      student_ids: assignment.students.map(({ id }) => id),
      redactor_to_update: null,
      redactor_to_delete: null,
    };
    const key = school.client_id === 'hilltop' ? 'assignnment' : 'assignment';
    return c.json({ schema: schemaFor(school), data: { [key]: record } });
  });

  members.put('/api/assignments/:id{[0-9]+}', staff, async (c) => {
    const { school, account } = c.var;
    const assignment = find(c);
    if (!assignment || !mayChange(school, account, assignment))
      return c.json({ error: 'not allowed' }, 403);
    const { assignment: sent } = await c.req.json<{ assignment: SentAssignment }>();
    const objections = objectionsTo(sent);
    if (objections.length) return c.json({ success: false, errors: { base: objections } });
    write(school, assignment, sent);
    if (assignment.is_published) announce(school, assignment, account);
    const { id, privileges } = recordOf(c, assignment);
    return c.json({ success: true, assignment: { id, privileges } });
  });

  const change = (
    name: string,
    act: (assignment: Assignment, account: Account, school: School) => void,
  ) =>
    members.put(`/api/assignments/:id{[0-9]+}/${name}`, staff, (c) => {
      const assignment = find(c);
      if (!assignment || !mayChange(c.var.school, c.var.account, assignment))
        return c.json({ success: false });
      act(assignment, c.var.account, c.var.school);
      return c.json({ success: true });
    });
  change('publish', (assignment, account, school) => {
    assignment.is_published = true;
    announce(school, assignment, account);
  });
  change('unpublish', (assignment, account) => {
    log(assignment, 'unpublished', account);
    Object.assign(assignment, { is_published: false, schedule_publish: false, answers: [] });
  });
  change('complete', (assignment, account) => {
    log(assignment, 'completed', account);
    assignment.is_completed = true;
  });

  members.delete('/api/assignments/:id{[0-9]+}', staff, (c) => {
    const { school, account } = c.var;
    const assignment = find(c);
    if (!assignment || !mayChange(school, account, assignment)) return c.json({ success: false });
    const all = assignmentsOf(school);
    all.splice(all.indexOf(assignment), 1);
    return c.json({ success: true });
  });
};
