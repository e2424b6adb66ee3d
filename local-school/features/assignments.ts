import { fileUrl } from '../servers/bucket.ts';
import {
  chance,
  dayText,
  daysFromNow,
  listFor,
  only,
  pageOf,
  perSchool,
  type Feature,
  type SchoolContext,
} from '../feature.ts';
import { takes, type Batch, type Employee, type Student, type Subject } from '../records/people.ts';
import type { Account, School } from '../records/schools.ts';
import { notify } from './notifications.ts';

interface StoredFile {
  id: number;
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  attachment_url: string;
}

export interface Answer {
  id: number;
  assignment: Assignment;
  student: Student;
  title: string;
  /** Markup. */
  content: string;
  attachments: StoredFile[];
  status: 0 | 'ACCEPTED' | 'REJECTED';
  submitted_on: string;
  remarks: string;
  total_marks: number | null;
  grade_awarded: string | null;
}

/** What somebody did with an assignment, as the log tells it. */
export interface AssignmentEvent {
  kind: 'published' | 'unpublished' | 'completed' | 'answered' | 'accepted' | 'rejected';
  /** Whose answer it is about. */
  student?: Student;
  /** Missing where the student did it himself. */
  employee?: Employee;
  at: string;
}

export interface Assignment {
  id: number;
  batch: Batch;
  subject: Subject;
  /** Markup in `content`; the forms know these fields by the same names. */
  title: string;
  content: string;
  attachments: StoredFile[];
  students: Student[];
  enable_submission: boolean;
  is_online: boolean | null;
  enable_due_date: boolean;
  duedate: string | null;
  late_submission: boolean;
  enable_evaluation: boolean;
  evaluation_type: number | null;
  maximum_mark: number | null;
  enable_comments: boolean;
  level: number | null;
  schedule_publish: boolean;
  scheduled_at: string | null;
  /** By a person; see `isPublished`. */
  is_published: boolean;
  is_completed: boolean;
  assigned_date: string | null;
  /** What was entered for the school's own fields, by their ids. */
  details: Record<number, string>;
  answers: Answer[];
  events: AssignmentEvent[];
}

const GRADES = ['A+', 'A', 'B', 'C', 'D'];
const HOSTILE = `<p>Done.</p><img src="x" onerror="document.title = 'broken into'"><script>document.title = 'broken into'</script><a href="javascript:document.title='broken into'">My notes</a>`;

const timeText = (date: Date) => `${dayText(date)} ${date.toTimeString().slice(0, 8)}`;

/** Each subject has them once; `days` is when they are due, from today. */
const SAMPLES = [
  {
    titles: ['Explain it to a friend: describe your experiment', 'اشرح تجربتك لصديق'],
    values: { evaluation_type: 0, maximum_mark: 10, enable_comments: true },
    days: 6,
  },
  {
    titles: ['Report on what you have read', 'تقرير عن قراءتك'],
    values: { evaluation_type: 1, late_submission: true },
    days: -3,
  },
  {
    titles: ['Build a model', 'اصنع نموذجًا'],
    values: { evaluation_type: 0, maximum_mark: 20, is_online: false },
    days: 2,
  },
  {
    titles: ['Read chapter 4', 'قراءة الفصل الرابع'],
    values: { enable_submission: false, is_online: null, enable_due_date: false },
    days: 0,
  },
  {
    titles: ['Questions of unit 2', 'أسئلة الوحدة الثانية'],
    values: { is_published: false, schedule_publish: true, scheduled_at: 3 },
    days: 10,
  },
  {
    titles: ['Collect five examples from everyday life', 'اجمع خمسة أمثلة من الحياة اليومية'],
    values: { is_completed: true },
    days: -12,
  },
];

const TEXTS = [
  '<p>Work on it for <b>half an hour</b>, alone or with a friend.</p><ul><li>Describe what you see.</li><li>Add a picture.</li></ul><p>More at www.riverside.example/help</p>',
  '<p>اعمل لمدة <b>نصف ساعة</b> وحدك أو مع صديق.</p><ul><li>صف ما تراه.</li><li>أضف صورة.</li></ul>',
];

/** All assignments of a school, the newest first. */
export const assignmentsOf = perSchool((school): Assignment[] => {
  const isArabic = school.locale === 'ar' ? 1 : 0;
  const assignments: Assignment[] = [];
  let nextAnswer = 7001;
  for (const batch of school.batches)
    for (const subject of batch.subjects)
      SAMPLES.forEach(({ titles, values, days }, kind) => {
        const { scheduled_at = null, ...rest } = values as { scheduled_at?: number };
        const assignment: Assignment = {
          id: 4001 + assignments.length,
          batch,
          subject,
          title: titles[isArabic],
          content: TEXTS[isArabic],
          attachments: kind
            ? []
            : ['Observation sheet.pdf', 'The parts.png'].map((attachment_name, index) => ({
                id: 100_000 + assignments.length * 2 + index,
                attachment_name,
                attachment_type: index ? 'image/png' : 'application/pdf',
                attachment_size: 48_000,
                attachment_url: `/local/assets/files/${encodeURIComponent(attachment_name)}`,
              })),
          students: learnersOf(school, subject),
          enable_submission: true,
          is_online: true,
          enable_due_date: true,
          duedate: timeText(daysFromNow(days, '22:00')),
          late_submission: false,
          enable_evaluation: 'evaluation_type' in values,
          evaluation_type: null,
          maximum_mark: null,
          enable_comments: false,
          level: 1,
          schedule_publish: false,
          scheduled_at: scheduled_at === null ? null : timeText(daysFromNow(scheduled_at, '07:30')),
          is_published: true,
          is_completed: false,
          assigned_date: timeText(daysFromNow(days - 8 - (subject.id % 6))),
          details: { 1: 'Room 12' },
          answers: [],
          events: [],
          ...rest,
        };
        if (!assignment.enable_due_date) assignment.duedate = null;
        if (!assignment.is_published) assignment.assigned_date = null;
        assignments.push(assignment);
        const { events, assigned_date } = assignment;
        const employee = subject.teachers[0] ?? school.employees[1];
        if (assigned_date) events.push({ kind: 'published', employee, at: assigned_date });
        if (assignment.is_completed)
          events.push({
            kind: 'completed',
            employee,
            at: timeText(daysFromNow(-1 - (subject.id % 9), '15:20')),
          });
        if (!assignment.is_published || !assignment.is_online) return;
        assignment.students.forEach((student, place) => {
          // None, waiting, accepted, rejected: in turn, so that each student has answers of all four.
          const state = (place + kind + subject.id) % 4;
          if (!state) return;
          const status = ([0, 'ACCEPTED', 'REJECTED'] as const)[state - 1];
          const marks = assignment.evaluation_type === 0 && status;
          assignment.answers.push({
            id: nextAnswer++,
            assignment,
            student,
            title: titles[isArabic],
            content: place === 1 ? HOSTILE : '<p>I looked at it for a week.</p>',
            attachments: [],
            status,
            submitted_on: timeText(daysFromNow(Math.min(days, 0) - 1 - (place % 5), '17:40')),
            remarks: status === 'REJECTED' ? 'The picture is missing.' : '',
            total_marks: marks ? Math.round(chance(place, kind) * 20) / 2 : null,
            grade_awarded: assignment.evaluation_type === 1 && status ? GRADES[place % 5] : null,
          });
          events.push({ kind: 'answered', student, at: assignment.answers.at(-1)!.submitted_on });
        });
      });
  return assignments;
});

const learnersOf = ({ students }: School, subject: Subject) =>
  students.filter((student) => takes(student, subject));

/** The senior teacher stands in where a subject has none. */
const teaches = (school: School, { employee }: Account, { teachers }: Subject) =>
  teachers.length ? teachers.includes(employee!) : employee === school.employees[1];

const isHead = ({ rights }: Account) => rights.includes('administrator');

const mayChange = (school: School, account: Account, { subject }: Assignment) =>
  isHead(account) || (account.role === 'employee' && teaches(school, account, subject));

/** One that was planned comes out when its time has come. */
export const isPublished = ({ is_published, schedule_publish, scheduled_at }: Assignment) =>
  is_published || (schedule_publish && !!scheduled_at && scheduled_at <= timeText(new Date()));

export const typeOf = ({ enable_submission, is_online }: Assignment) =>
  enable_submission ? (is_online ? 'online' : 'offline') : 'no_submission';

export const maySee = (
  { school, account, studentId }: SchoolContext['var'],
  assignment: Assignment,
) =>
  account.role === 'employee'
    ? isHead(account) ||
      account.employee === school.employees[1] ||
      mayChange(school, account, assignment)
    : isPublished(assignment) && assignment.students.some(({ id }) => id === studentId);

/** Fields that this school has added; the phone sorts them. */
const DETAILS = [
  { id: 5, type: 'text_area', label: 'Notes for parents', is_mandatory: false, priority: 5 },
  { id: 1, type: 'text_field', label: 'Room', is_mandatory: true, priority: 1 },
  {
    id: 2,
    type: 'select_box',
    label: 'Term',
    is_mandatory: false,
    priority: 2,
    options: ['Autumn', 'Spring', 'Summer'],
  },
  {
    id: 3,
    type: 'radio_button',
    label: 'Group work',
    is_mandatory: false,
    priority: 3,
    options: ['alone', 'in pairs'],
  },
  { id: 4, type: 'date', label: 'Presentation', is_mandatory: false, priority: 4 },
];

const FILES = {
  type: 'array',
  optional: true,
  count: 5,
  max: 10_485_760,
  items: {
    attachment: {
      max: 5_242_880,
      mime_types: ['image/png', 'image/jpeg', 'application/pdf', 'text/plain'],
    },
  },
};

/** What an assignment is made of. Hilltop's server is older: it lacks the school's own fields. */
function schemaFor({ client_id }: School) {
  const isOlder = client_id === 'hilltop';
  const when = (parent: string, parent_condition: unknown = true) => ({ parent, parent_condition });
  return {
    subject_id: { type: 'integer', optional: false, label: 'Subject' },
    title: { type: 'text', optional: false, min: 3, max: 120, label: 'Title' },
    content: { type: 'text', optional: false, min: 10, max: 60_000, label: 'Content' },
    attachments: { ...FILES, label: 'Attachment' },
    student_ids: { type: 'array', optional: false, label: 'Students' },
    ...(!isOlder && {
      level: {
        type: 'select',
        optional: true,
        label: 'Level',
        options: ['Basic', 'Usual', 'Advanced'],
      },
    }),
    enable_submission: { type: 'boolean', default: true, label: 'Enable submission' },
    is_online: {
      type: 'boolean',
      default: true,
      optional: false,
      label: 'Submission type',
      items: [
        { name: 'online', value: true },
        { name: 'offline', value: false },
      ],
      ...when('enable_submission'),
    },
    enable_due_date: { type: 'boolean', default: false, label: 'Enable due date' },
    duedate: {
      type: 'date_time',
      optional: false,
      label: 'Due date',
      ...when('enable_due_date'),
    },
    late_submission: {
      type: 'boolean',
      optional: true,
      label: 'Allow late submission',
      ...when('enable_due_date'),
    },
    enable_evaluation: {
      type: 'boolean',
      optional: true,
      label: 'Enable evaluation',
      ...when('enable_submission'),
    },
    evaluation_type: {
      type: 'integer',
      optional: false,
      label: 'Evaluation type',
      items: [
        { name: 'Marks', value: 0 },
        { name: 'Grade', value: 1 },
      ],
      ...when('enable_evaluation'),
    },
    maximum_mark: {
      type: 'integer',
      optional: false,
      min: 1,
      max: 100,
      label: 'Maximum mark',
      ...when('evaluation_type', 0),
    },
    enable_comments: { type: 'boolean', optional: true, label: 'Enable comments' },
    schedule_publish: { type: 'boolean', optional: true, label: 'Schedule publish' },
    scheduled_at: {
      type: 'date_time',
      optional: false,
      label: 'Scheduled at',
      ...when('schedule_publish'),
    },
    is_published: { type: 'boolean', optional: true },
    redactor_to_update: { type: 'array', optional: true },
    redactor_to_delete: { type: 'array', optional: true },
    ...(!isOlder && {
      additional_details: { type: 'array', optional: true, count: 10, items: DETAILS },
    }),
  };
}

const answerSchema = {
  title: { type: 'text', optional: false, min: 3, max: 120, label: 'Title' },
  content: { type: 'text', optional: false, min: 10, max: 60_000, label: 'Content' },
  attachments: { ...FILES, count: 3, label: 'Attachment' },
  redactor_to_update: { type: 'array', optional: true },
  redactor_to_delete: { type: 'array', optional: true },
};

interface SentFile {
  id?: number;
  _destroy?: boolean;
  attachment?: {
    attachment_name: string;
    attachment_type: string;
    attachment_size: number;
    attachment_path: string;
  };
}

let nextFile = 1;

/** The files of a record after a form was sent: those that it doesn't name stay. */
const filesAfter = (school: School, stored: StoredFile[], sent: SentFile[] = []): StoredFile[] => [
  ...stored.filter((file) => !sent.some(({ id, _destroy }) => id === file.id && _destroy)),
  ...sent.flatMap(({ attachment }) =>
    attachment
      ? {
          id: nextFile++,
          attachment_name: attachment.attachment_name,
          attachment_type: attachment.attachment_type,
          attachment_size: attachment.attachment_size,
          attachment_url: fileUrl(school, attachment.attachment_path),
        }
      : [],
  ),
];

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

/** Notes what the user has just done. */
function log(
  { events }: Assignment,
  kind: AssignmentEvent['kind'],
  { employee }: Account,
  student?: Student,
): void {
  events.push({ kind, employee, student, at: timeText(new Date()) });
}

function announce(school: School, assignment: Assignment, account: Account): void {
  assignment.assigned_date = timeText(new Date());
  log(assignment, 'published', account);
  notify(school, assignment.students, {
    initiator: assignment.subject.name,
    content: 'has a new assignment for you',
  });
}

/** Assignments and their answers. Families see what is published, and their own answers. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  const find = (c: SchoolContext) =>
    assignmentsOf(c.var.school).find(
      (one) => one.id === Number(c.req.param('id')) && maySee(c.var, one),
    );
  const findAnswer = (c: SchoolContext) =>
    assignmentsOf(c.var.school)
      .flatMap((one) => (maySee(c.var, one) ? one.answers : []))
      .find(
        ({ id, student }) =>
          id === Number(c.req.param('id')) &&
          (c.var.account.role === 'employee' || student.id === c.var.studentId),
      );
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

  const answerRecordOf = (c: SchoolContext, answer: Answer) => {
    const { assignment, student, ...values } = answer;
    return {
      ...values,
      assignment_id: assignment.id,
      student: { full_name: student.full_name },
      attachments: listFor(c.var.school, answer.attachments),
      privileges: listFor(
        c.var.school,
        mayChange(c.var.school, c.var.account, assignment) ? ['accept', 'reject'] : [],
      ),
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

  const answers = '/api/assignments/:id{[0-9]+}/assignment_answers';

  members.get(answers, staff, (c) => {
    const rows = find(c)?.answers.map(({ id, student, status, submitted_on }) => ({
      id,
      student: { full_name: student.full_name },
      status,
      submitted_on,
    }));
    if (!rows) return c.json({ success: false });
    return c.json({ success: true, assignment_answers: listFor(c.var.school, rows) });
  });

  members.get(`${answers}/new`, (c) => {
    const assignment = find(c);
    if (!assignment) return c.json({ success: false });
    if (!c.req.query('offline_evaluation')) return c.json({ schema: answerSchema });
    const answer = assignment.answers.find(
      ({ student }) => student.id === Number(c.req.query('student_id')),
    );
    const { evaluation_type, maximum_mark } = assignment;
    return c.json({
      schema: {
        status: { type: 'select', optional: false, items: [0, 'ACCEPTED', 'REJECTED'] },
        ...(evaluation_type === 0 && {
          total_marks: { type: 'integer', optional: false, min: 0, max: maximum_mark },
        }),
        ...(evaluation_type === 1 && {
          grade_awarded: { type: 'integer', optional: false, items: { grades: GRADES } },
        }),
        remarks: { type: 'text', optional: true, min: 3, max: 500 },
      },
      ...(answer && { data: { assignment_answer: answerRecordOf(c, answer) } }),
    });
  });

  members.post(answers, async (c) => {
    const { school, account, studentId } = c.var;
    const assignment = find(c);
    const { assignment_answer: sent } = await c.req.json<{
      assignment_answer: Partial<Omit<Answer, 'attachments'>> & { attachments?: SentFile[] };
    }>();
    const isOffline = !!c.req.query('offline_evaluation');
    const id = isOffline ? Number(c.req.query('student_id')) : studentId;
    const student = assignment?.students.find((one) => one.id === id);
    const isAllowed = isOffline
      ? assignment && mayChange(school, account, assignment)
      : account.role === 'student' && assignment?.is_online && !assignment.is_completed;
    if (!assignment || !student || !isAllowed) return c.json({ error: 'not allowed' }, 403);
    if (assignment.answers.some((answer) => answer.student === student))
      return c.json({ success: false, error: 'There is an answer already.' });
    const all = assignmentsOf(school).flatMap((one) => one.answers);
    const answer: Answer = {
      title: '',
      content: '',
      status: 0,
      remarks: '',
      total_marks: null,
      grade_awarded: null,
      ...sent,
      id: Math.max(7000, ...all.map((one) => one.id)) + 1,
      assignment,
      student,
      submitted_on: timeText(new Date()),
      attachments: filesAfter(school, [], sent.attachments),
    };
    assignment.answers.unshift(answer);
    if (!isOffline) log(assignment, 'answered', account, student);
    return c.json({ success: true, assignment_answer: { id: answer.id } });
  });

  const path = '/api/assignment_answers/:id{[0-9]+}';

  members.get(path, (c) => {
    const answer = findAnswer(c);
    if (!answer) return c.json({ success: false });
    return c.json({ assignment_answer: answerRecordOf(c, answer), grades: GRADES });
  });

  members.get(`${path}/edit`, (c) => {
    const answer = findAnswer(c);
    if (!answer) return c.json({ success: false });
    return c.json({
      schema: answerSchema,
      data: { assignment_answer: answerRecordOf(c, answer) },
    });
  });

  members.put(path, async (c) => {
    const answer = findAnswer(c);
    const { assignment_answer: sent } = await c.req.json<{
      assignment_answer: Partial<Omit<Answer, 'attachments'>> & { attachments?: SentFile[] };
    }>();
    if (!answer) return c.json({ error: 'not allowed' }, 403);
    const isOffline = !!c.req.query('offline_evaluation');
    Object.assign(answer, sent, {
      attachments: filesAfter(c.var.school, answer.attachments, sent.attachments),
      ...(!isOffline && { status: 0, remarks: '', submitted_on: timeText(new Date()) }),
    });
    return c.json({ success: true, assignment_answer: { id: answer.id } });
  });

  for (const [name, status] of [
    ['accept', 'ACCEPTED'],
    ['reject', 'REJECTED'],
  ] as const)
    members.patch(`${path}/${name}`, staff, async (c) => {
      const answer = findAnswer(c);
      if (!answer || !mayChange(c.var.school, c.var.account, answer.assignment))
        return c.json({ success: false });
      const { total_marks, grade_awarded, remarks = '' } = await c.req.json<Partial<Answer>>();
      log(
        answer.assignment,
        name === 'accept' ? 'accepted' : 'rejected',
        c.var.account,
        answer.student,
      );
      Object.assign(answer, {
        status,
        remarks,
        total_marks: total_marks ?? answer.total_marks,
        grade_awarded: grade_awarded ?? answer.grade_awarded,
      });
      return c.json({ success: true });
    });
};
