/*
 * Holds the assignments of each school in memory, along with the rules about who may see and
 * change them. `assignmentsOf` fills a school's list with samples for every subject of every
 * batch, including answers and a log. A request goes through `findAssignment`, which looks in that
 * list and applies `maySee`; `maySee` in turn relies on `mayChange` for staff and on `isPublished`
 * for families. The records are shared objects, so a change to one is seen by everyone who looks
 * it up later.
 */
import { takes, type Batch, type Employee, type Student, type Subject } from './people.ts';
import { chance, daysFromNow, timeText } from './samples.ts';
import { perSchool, type Account, type School } from './schools.ts';

export interface StoredFile {
  id: number;
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  /**
   * A finished link, unlike the `attachment_path` that a form sends.
   */
  attachment_url: string;
}

export interface Answer {
  id: number;
  /**
   * Points back to the assignment whose `answers` contain this one. The two form a circle, so
   * neither can be turned into JSON as it is.
   */
  assignment: Assignment;
  student: Student;
  title: string;
  /** HTML. */
  content: string;
  attachments: StoredFile[];
  /**
   * 0 is an answer that nobody has judged yet. The code relies on it being falsy.
   */
  status: 0 | 'ACCEPTED' | 'REJECTED';
  submitted_on: string;
  remarks: string;
  /**
   * Null until the answer is judged, and also if the assignment isn't evaluated with marks. The
   * same goes for `grade_awarded` and grades.
   */
  total_marks: number | null;
  grade_awarded: string | null;
}

/** An entry in the log of an assignment. */
export interface AssignmentEvent {
  kind: 'published' | 'unpublished' | 'completed' | 'answered' | 'accepted' | 'rejected';
  /** The student whose answer was sent, accepted or rejected. */
  student?: Student;
  /** Missing if the event is "answered", because students send answers. */
  employee?: Employee;
  at: string;
}

/** Most fields have the same names as in the assignment form. */
export interface Assignment {
  id: number;
  batch: Batch;
  subject: Subject;
  title: string;
  /** HTML. */
  content: string;
  attachments: StoredFile[];
  students: Student[];
  enable_submission: boolean;
  /**
   * Null if nothing is to be submitted.
   */
  is_online: boolean | null;
  enable_due_date: boolean;
  duedate: string | null;
  late_submission: boolean;
  enable_evaluation: boolean;
  /**
   * 0 for marks, 1 for a grade, null for neither. Compare it with `===`, because 0 is a real
   * choice.
   */
  evaluation_type: number | null;
  maximum_mark: number | null;
  enable_comments: boolean;
  level: number | null;
  schedule_publish: boolean;
  /**
   * `isPublished` compares this with the present as text, so it needs the format of `timeText`.
   */
  scheduled_at: string | null;
  /** Only true if a user has published the assignment. `isPublished` includes scheduled ones. */
  is_published: boolean;
  is_completed: boolean;
  /**
   * In the samples, null as long as no user has published the assignment.
   */
  assigned_date: string | null;
  /** The values of the additional fields, by the id of the field. */
  details: Record<number, string>;
  answers: Answer[];
  events: AssignmentEvent[];
}

export const GRADES = ['A+', 'A', 'B', 'C', 'D'];
/**
 * Tries to run script in three ways: an event handler, a script element and a link. A page that
 * runs one of them shows it in its title. It is the content of an answer by the second student of
 * an assignment.
 */
const HOSTILE = `<p>Done.</p><img src="x" onerror="document.title = 'broken into'"><script>document.title = 'broken into'</script><a href="javascript:document.title='broken into'">My notes</a>`;

/** Each subject gets all of these assignments. `days` is the number of days until they are due. */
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

/**
 * In the same order as `titles`: English, then Arabic.
 */
const TEXTS = [
  '<p>Work on it for <b>half an hour</b>, alone or with a friend.</p><ul><li>Describe what you see.</li><li>Add a picture.</li></ul><p>More at www.riverside.example/help</p>',
  '<p>اعمل لمدة <b>نصف ساعة</b> وحدك أو مع صديق.</p><ul><li>صف ما تراه.</li><li>أضف صورة.</li></ul>',
];

/** All assignments of a school. New ones are added at the start. */
export const assignmentsOf = perSchool((school): Assignment[] => {
  const language = school.locale === 'ar' ? 1 : 0;
  const assignments: Assignment[] = [];
  let nextAnswer = 7001;
  for (const batch of school.batches)
    for (const subject of batch.subjects)
      SAMPLES.forEach(({ titles, values, days }, kind) => {
        // In the samples this is a number of days. It is taken out of `rest`, which would
        // otherwise overwrite the date made from it below.
        const { scheduled_at = null, ...rest } = values as { scheduled_at?: number };
        // The usual values come first and `rest` last, so that a sample states only what is
        // different. Ids follow from the length of the list, which is why the assignment must be
        // added before the next one is made: the first subject gets 4001 to 4006, the second
        // starts at 4007. `assigned_date` lies 8 to 13 days before the due date; with 6 days to go
        // and a remainder of 3, that is 6 - 8 - 3 = -5, five days ago.
        const assignment: Assignment = {
          id: 4001 + assignments.length,
          batch,
          subject,
          title: titles[language],
          content: TEXTS[language],
          attachments: kind
            ? []
            : ['Observation sheet.pdf', 'The parts.png'].map((attachment_name, index) => ({
                id: 100_000 + assignments.length * 2 + index,
                attachment_name,
                attachment_type: index ? 'image/png' : 'application/pdf',
                attachment_size: 48_000,
                attachment_url: `/local/assets/files/${encodeURIComponent(attachment_name)}`,
              })),
          students: studentsTaking(school, subject),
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
        // These two lines need the final values, so they come after `rest` has been applied.
        // Without an `assigned_date`, the log gets no entry for publishing either.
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
        // Ends only this sample, not the loops around it. Answers are thus made only for published
        // assignments that are submitted online.
        if (!assignment.is_published || !assignment.is_online) return;
        assignment.students.forEach((student, index) => {
          // Each student gets all four states: no answer, pending, accepted, rejected.
          const state = (index + kind + subject.id) % 4;
          // State 0 is a student without an answer. If `kind + subject.id` is a multiple of 4, the
          // first four students get no answer, pending, accepted and rejected, in this order.
          if (!state) return;
          const status = ([0, 'ACCEPTED', 'REJECTED'] as const)[state - 1];
          // Used only as a yes or no: a pending answer has status 0 and so gets no marks. Marks go
          // in halves, as in 0.73 * 20 = 14.6, rounded to 15, which gives 7.5.
          const marks = assignment.evaluation_type === 0 && status;
          assignment.answers.push({
            id: nextAnswer++,
            assignment,
            student,
            title: titles[language],
            content: index === 1 ? HOSTILE : '<p>I looked at it for a week.</p>',
            attachments: [],
            status,
            submitted_on: timeText(daysFromNow(Math.min(days, 0) - 1 - (index % 5), '17:40')),
            remarks: status === 'REJECTED' ? 'The picture is missing.' : '',
            total_marks: marks ? Math.round(chance(index, kind) * 20) / 2 : null,
            grade_awarded: assignment.evaluation_type === 1 && status ? GRADES[index % 5] : null,
          });
          // Has to follow the push above, because it takes the time from the last answer.
          events.push({ kind: 'answered', student, at: assignment.answers.at(-1)!.submitted_on });
        });
      });
  return assignments;
});

/**
 * Looks through the whole school, not just one batch, and leaves the decision to `takes`.
 */
export const studentsTaking = ({ students }: School, subject: Subject) =>
  students.filter((student) => takes(student, subject));

/** Subjects without a teacher belong to the senior teacher. */
export const teaches = (school: School, { employee }: Account, { teachers }: Subject) =>
  teachers.length ? teachers.includes(employee!) : employee === school.employees[1];

export const isHead = ({ rights }: Account) => rights.includes('administrator');

/**
 * The role counts as well as the employee: an account with another role can't change anything,
 * even if its `employee` teaches the subject, unless it has the rights of the head.
 */
export const mayChange = (school: School, account: Account, { subject }: Assignment) =>
  isHead(account) || (account.role === 'employee' && teaches(school, account, subject));

/** A scheduled assignment is published as soon as its time has come. */
export const isPublished = ({ is_published, schedule_publish, scheduled_at }: Assignment) =>
  is_published || (schedule_publish && !!scheduled_at && scheduled_at <= timeText(new Date()));

/**
 * Without submission, `is_online` doesn't matter.
 */
export const typeOf = ({ enable_submission, is_online }: Assignment) =>
  enable_submission ? (is_online ? 'online' : 'offline') : 'no_submission';

/** The user who sends the request. For families, also the student that it is about. */
interface Viewer {
  school: School;
  account: Account;
  /**
   * If it is missing, `maySee` finds no matching student and the answer is no.
   */
  studentId?: number;
}

/**
 * The head and the senior teacher see everything, other staff only what they may change, and all
 * of them see it before it is published. A family must wait for that, and its student must be on
 * the list.
 */
export const maySee = ({ school, account, studentId }: Viewer, assignment: Assignment) =>
  account.role === 'employee'
    ? isHead(account) ||
      account.employee === school.employees[1] ||
      mayChange(school, account, assignment)
    : isPublished(assignment) && assignment.students.some(({ id }) => id === studentId);

/**
 * `id` may be text from an address; one that isn't a number matches nothing. A hidden assignment
 * gives undefined just like one that doesn't exist, so the caller can't tell them apart.
 */
export const findAssignment = (viewer: Viewer, id: unknown) =>
  assignmentsOf(viewer.school).find(
    (assignment) => assignment.id === Number(id) && maySee(viewer, assignment),
  );

/** Adds an entry for the user's action to the log of the assignment. */
export function log(
  { events }: Assignment,
  kind: AssignmentEvent['kind'],
  { employee }: Account,
  student?: Student,
): void {
  // Only adds the entry. The caller has to change the assignment or the answer itself.
  events.push({ kind, employee, student, at: timeText(new Date()) });
}
