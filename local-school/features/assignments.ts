/*
 * Keeps a school's assignments: staff create, change, publish, complete and delete them, and
 * families read what they may see. Creating and editing take the same path: check the right, check
 * the dates, save the form, then publish if the form says so. All routes work on the one list from
 * assignmentsOf and change its objects in place. What is sent back is built by rowOf for lists and
 * recordOf for a single assignment, and both depend on who is asking.
 */
import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import {
  ADDITIONAL_FIELDS,
  schemaFor,
  updatedFiles,
  type SentFile,
} from '../records/assignment-forms.ts';
import {
  assignmentsOf,
  findAssignment,
  isHead,
  isPublished,
  log,
  mayChange,
  maySee,
  studentsTaking,
  teaches,
  typeOf,
  type Assignment,
} from '../records/assignments.ts';
import { notify } from '../records/notifications.ts';
import { takes } from '../records/people.ts';
import { timeText } from '../records/samples.ts';
import type { Account, School } from '../records/schools.ts';

/** The data of the assignment form. Disabled fields are missing. */
type SentAssignment = Partial<Omit<Assignment, 'attachments' | 'students'>> & {
  /**
   * The form sends ids where the stored assignment has objects; save looks the students up.
   */
  subject_id: number;
  student_ids: number[];
  attachments?: SentFile[];
  /**
   * Texts without names; their position decides which additional field they belong to.
   */
  additional_details?: string[];
};

function errorsIn({ duedate, scheduled_at }: SentAssignment): string[] {
  // The phone can be in a time zone that is up to 12 hours behind.
  const now = timeText(new Date(Date.now() - 12 * 3_600_000));
  // The form writes "2024-03-05T16:30" and the stored times have a space. Both must look alike
  // before they can be compared as text.
  const [due, publication] = [duedate, scheduled_at].map((time) => time?.replace('T', ' '));
  // A missing due date causes no error. With the allowance above, at 20:00 on the server a due
  // time of 09:00 on the same day still passes. Publication at exactly the due time is allowed as
  // well.
  return [
    ...(due && due < now ? ['The due date has passed.'] : []),
    ...(due && publication && due < publication
      ? ['It would be published after its due date.']
      : []),
  ];
}

function save(school: School, assignment: Assignment, sent: SentAssignment): void {
  // Takes out the fields that cannot be stored as they are sent. subject_id is dropped, so saving
  // never moves an assignment to another subject.
  const { subject_id: _, student_ids, attachments, additional_details, ...values } = sent;
  // A field that the form leaves out has been switched off. Without these values, Object.assign
  // would keep the old one, such as a due date that has just been removed.
  const disabledValues = {
    duedate: null,
    late_submission: false,
    scheduled_at: null,
    // If there are answers, these values stay, because the answers depend on them.
    ...(!assignment.answers.length && {
      enable_submission: false,
      is_online: null,
      enable_evaluation: false,
      evaluation_type: null,
      maximum_mark: null,
    }),
  };
  // Texts are matched to fields by priority: the first text belongs to the field with the lowest
  // number. There must not be more texts than fields.
  const details = ADDITIONAL_FIELDS.toSorted((a, b) => a.priority - b.priority);
  // Later sources win: first the switched-off values, then the form, then the fields that need
  // converting. Ids of students who do not take the subject are ignored. The assignment needs its
  // subject, answers and attachments before this runs.
  Object.assign(assignment, disabledValues, values, {
    duedate: values.duedate?.replace('T', ' ') ?? null,
    scheduled_at: values.scheduled_at?.replace('T', ' ') ?? null,
    students: studentsTaking(school, assignment.subject).filter(({ id }) =>
      student_ids.includes(id),
    ),
    attachments: updatedFiles(school, assignment.attachments, attachments),
    details: Object.fromEntries((additional_details ?? []).map((text, i) => [details[i].id, text])),
  });
}

/**
 * Stamps, logs and notifies, but leaves is_published to the caller. The students must be set
 * already, as they receive the message.
 */
function publish(school: School, assignment: Assignment, account: Account): void {
  assignment.assigned_date = timeText(new Date());
  log(assignment, 'published', account);
  notify(school, assignment.students, {
    initiator: assignment.subject.name,
    content: 'has a new assignment for you',
  });
}

/** Assignments. Families see only published ones. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const find = (c: SchoolContext) => findAssignment(c.var, c.req.param('id'));

  // Employees have no answers of their own and get an empty list. For a family it holds at most
  // one, because a second answer is refused when it is sent.
  const ownAnswers = ({ account, studentId }: SchoolContext['var'], { answers }: Assignment) =>
    account.role === 'employee' ? [] : answers.filter(({ student }) => student.id === studentId);

  // Staff see the state of publication and how many answers still have status 0. Families see the
  // status of their own answer instead, or null if there is none.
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
    // Answers point back to the assignment, a circle that JSON cannot write, so only their number
    // and the family's own ids go out. The batch and the events are left out altogether.
    const { answers, batch: _, subject, details, events: __, ...values } = assignment;
    const rights = ['edit', 'update', 'destroy', 'complete', 'unpublish'];
    // The copied values come first so that the fields below replace them; is_published, for one,
    // is worked out by isPublished and not taken from the stored flag.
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
          : ADDITIONAL_FIELDS.map((detail) => ({
              ...detail,
              additional_info: details[detail.id] ?? null,
            })),
      ),
      assignment_answers: listFor(
        school,
        ownAnswers(c.var, assignment).map(({ id }) => ({ id })),
      ),
      privileges: listFor(school, mayChange(school, account, assignment) ? rights : []),
    };
  };

  members.get('/api/assignments', (c, next) => {
    // Requests for statistics go to the handler in the reports feature, which has the same path.
    if (c.req.query('statistics_enabled')) return next();
    const { school, account } = c.var;
    const all = (name: string) => c.req.queries(name) ?? [];
    const subjects = all('subject_id[]').map(Number);
    const batch = Number(c.req.query('batch_id'));
    const types = all('submission_type');
    const states = all('status[]');
    // The head and the second employee in the school's list may see the assignments of others, but
    // only if they ask with scope=all. Otherwise they get the subjects they teach, like everybody
    // else on the staff.
    const seesAll = isHead(account) || account.employee === school.employees[1];
    // Status 0 is falsy and becomes "answered", and "ACCEPTED" becomes "accepted". For staff this
    // is "unanswered" every time, because they have no answers of their own.
    const stateOf = (assignment: Assignment) => {
      const [answer] = ownAnswers(c.var, assignment);
      return answer ? String(answer.status || 'answered').toLowerCase() : 'unanswered';
    };
    // For families maySee decides alone; the test for scope and teaching applies to employees. An
    // empty filter lets everything through.
    const shown = assignmentsOf(school).filter(
      (assignment) =>
        maySee(c.var, assignment) &&
        (account.role !== 'employee' ||
          (seesAll && c.req.query('scope') === 'all') ||
          teaches(school, account, assignment.subject)) &&
        (!subjects.length || subjects.includes(assignment.subject.id)) &&
        (!batch || assignment.batch.id === batch) &&
        (!types.length || types.includes(typeOf(assignment))) &&
        (!states.length || states.includes(stateOf(assignment))),
    );
    const roles = isHead(account) ? ['admin'] : seesAll ? ['assignments_view'] : [];
    // pageOf is called without a size here, so per_page has to agree with its default.
    return c.json({
      success: true,
      assignments: listFor(
        school,
        pageOf(shown, c.req.query('page')).map((assignment) => rowOf(c, assignment)),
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
    // Only the student of the session may be asked for. An unknown id gets the same refusal as
    // somebody else's.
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
    // Uses the same studentsTaking as save, so a student who can be picked in the form is also
    // kept when it is sent.
    const students = studentsTaking(school, subject).map(({ id, full_name, admission_no }) => ({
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
    // An unknown subject and a missing right look the same from outside. This comes before the
    // check of the dates, so only those who may create an assignment learn about errors in it.
    if (!batch || !subject || !(isHead(account) || teaches(school, account, subject)))
      return c.json({ error: 'not allowed' }, 403);
    const errors = errorsIn(sent);
    if (errors.length) return c.json({ success: false, errors: { base: errors } });
    const all = assignmentsOf(school);
    // Not yet a whole assignment, hence the cast: save adds the form's values, the students and
    // the details. The empty lists must be there first, because save reads answers and
    // attachments.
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
    save(school, assignment, sent);
    if (assignment.is_published) publish(school, assignment, account);
    // Put at the front, so the newest assignment comes first in the list.
    all.unshift(assignment);
    const { id, privileges } = recordOf(c, assignment);
    // Older servers misspell the field.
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
    // Adds the bare ids to the record, since the form sends subject_id and student_ids back and
    // not the objects.
    const record = {
      ...recordOf(c, assignment),
      subject_id: assignment.subject.id,
      student_ids: assignment.students.map(({ id }) => id),
      redactor_to_update: null,
      redactor_to_delete: null,
    };
    // As with the flag in the answer to a new assignment, this school gets a misspelled name. It
    // is part of the answer's format, so it must not be tidied up.
    const key = school.client_id === 'hilltop' ? 'assignnment' : 'assignment';
    return c.json({ schema: schemaFor(school), data: { [key]: record } });
  });

  members.put('/api/assignments/:id{[0-9]+}', staff, async (c) => {
    const { school, account } = c.var;
    const assignment = find(c);
    if (!assignment || !mayChange(school, account, assignment))
      return c.json({ error: 'not allowed' }, 403);
    const { assignment: sent } = await c.req.json<{ assignment: SentAssignment }>();
    const errors = errorsIn(sent);
    if (errors.length) return c.json({ success: false, errors: { base: errors } });
    save(school, assignment, sent);
    // Read after save, as the form may just have set it. Saving an assignment that is already
    // published gives it a new date and notifies the students again.
    if (assignment.is_published) publish(school, assignment, account);
    const { id, privileges } = recordOf(c, assignment);
    return c.json({ success: true, assignment: { id, privileges } });
  });

  // Registers one PUT route for each action. The action runs only once the assignment is found and
  // the account may change it, so it need not check again.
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
    // publish does not touch this flag, so it has to be set here.
    assignment.is_published = true;
    publish(school, assignment, account);
  });
  change('unpublish', (assignment, account) => {
    log(assignment, 'unpublished', account);
    // This discards all answers for good, while the events stay in the log. With no answers left,
    // save may again reset the fields for submission and evaluation.
    Object.assign(assignment, { is_published: false, schedule_publish: false, answers: [] });
  });
  change('complete', (assignment, account) => {
    log(assignment, 'completed', account);
    // From now on students can no longer send a first answer online; staff can still enter one
    // offline.
    assignment.is_completed = true;
  });

  members.delete('/api/assignments/:id{[0-9]+}', staff, (c) => {
    const { school, account } = c.var;
    const assignment = find(c);
    if (!assignment || !mayChange(school, account, assignment)) return c.json({ success: false });
    const all = assignmentsOf(school);
    // The list itself must change, as the other features read it too; answers and events disappear
    // along with their assignment. find has to return the very object from this list: for a copy,
    // indexOf gives -1 and splice would remove the last entry.
    all.splice(all.indexOf(assignment), 1);
    return c.json({ success: true });
  });
};
