/*
 * Takes an answer from the empty form through sending and editing to its acceptance or rejection.
 * Answers are kept in the list of their assignment and changed there in place. Routes under an
 * assignment start from find, routes for a single answer from findAnswer, and both stop if nothing
 * is found. An answer starts with status 0, becomes ACCEPTED or REJECTED, and goes back to 0 when
 * it is edited online. With offline_evaluation in the query, staff enter and judge an answer on
 * behalf of a student.
 */
import { listFor, only, type Feature, type SchoolContext } from '../feature.ts';
import { answerSchema, updatedFiles, type SentFile } from '../records/assignment-forms.ts';
import {
  assignmentsOf,
  findAssignment,
  GRADES,
  log,
  mayChange,
  maySee,
  type Answer,
} from '../records/assignments.ts';
import { timeText } from '../records/samples.ts';

/** Answers to assignments. Families see only their own. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const find = (c: SchoolContext) => findAssignment(c.var, c.req.param('id'));

  // The path has only the answer's id, so all assignments are searched. Those that the account may
  // not see contribute no answers, which makes a hidden answer look the same as a missing one.
  const findAnswer = (c: SchoolContext) =>
    assignmentsOf(c.var.school)
      .flatMap((assignment) => (maySee(c.var, assignment) ? assignment.answers : []))
      .find(
        ({ id, student }) =>
          id === Number(c.req.param('id')) &&
          (c.var.account.role === 'employee' || student.id === c.var.studentId),
      );

  const answerRecordOf = (c: SchoolContext, answer: Answer) => {
    // The two links are taken out before the rest is copied. An answer points to its assignment,
    // whose list holds the answer again, and JSON cannot write such a circle.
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

  const answersPath = '/api/assignments/:id{[0-9]+}/assignment_answers';

  members.get(answersPath, staff, (c) => {
    // An assignment without answers gives an empty list, which is still a success. Only a missing
    // assignment leaves rows undefined.
    const rows = find(c)?.answers.map(({ id, student, status, submitted_on }) => ({
      id,
      student: { full_name: student.full_name },
      status,
      submitted_on,
    }));
    if (!rows) return c.json({ success: false });
    return c.json({ success: true, assignment_answers: listFor(c.var.school, rows) });
  });

  members.get(`${answersPath}/new`, (c) => {
    const assignment = find(c);
    if (!assignment) return c.json({ success: false });
    // Without offline_evaluation, the plain form for an answer is enough. Everything below builds
    // the form for judging.
    if (!c.req.query('offline_evaluation')) return c.json({ schema: answerSchema });
    // The student may have an answer already; then it is sent along to fill the form.
    const answer = assignment.answers.find(
      ({ student }) => student.id === Number(c.req.query('student_id')),
    );
    const { evaluation_type, maximum_mark } = assignment;
    // Type 0 asks for marks up to maximum_mark and type 1 for a grade. With any other value both
    // spreads add nothing, which leaves the status and the remarks.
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

  members.post(answersPath, async (c) => {
    const { school, account, studentId } = c.var;
    const assignment = find(c);
    const { assignment_answer: sent } = await c.req.json<{
      assignment_answer: Partial<Omit<Answer, 'attachments'>> & { attachments?: SentFile[] };
    }>();
    const isOffline = !!c.req.query('offline_evaluation');
    // Offline, the query names the student; otherwise it is the student of the session. Either
    // must be on the assignment's own list of students.
    const id = isOffline ? Number(c.req.query('student_id')) : studentId;
    const student = assignment?.students.find((student) => student.id === id);
    // Offline needs the right to change the assignment. Online needs the student's own account, so
    // a parent cannot answer, and an assignment that takes online answers and is not yet complete.
    const isAllowed = isOffline
      ? assignment && mayChange(school, account, assignment)
      : account.role === 'student' && assignment?.is_online && !assignment.is_completed;
    if (!assignment || !student || !isAllowed) return c.json({ error: 'not allowed' }, 403);
    // Keeps to one answer per student. Later changes go through the PUT route.
    if (assignment.answers.some((answer) => answer.student === student))
      return c.json({ success: false, error: 'There is an answer already.' });
    // Ids must be unique across the school, since findAnswer goes by the id alone. The highest one
    // counts: with 7005 the next is 7006. The floor of 7000 makes the first one 7001, where
    // Math.max of nothing would be -Infinity.
    const all = assignmentsOf(school).flatMap((assignment) => assignment.answers);
    // The order matters: defaults come first, then what was sent, then the values that the server
    // sets, which win over fields of the same name.
    const answer: Answer = {
      title: '',
      content: '',
      status: 0,
      remarks: '',
      total_marks: null,
      grade_awarded: null,
      ...sent,
      id: Math.max(7000, ...all.map((answer) => answer.id)) + 1,
      assignment,
      student,
      submitted_on: timeText(new Date()),
      attachments: updatedFiles(school, [], sent.attachments),
    };
    assignment.answers.unshift(answer);
    // The log names the student as the one who answered, so an answer entered by staff is left
    // out.
    if (!isOffline) log(assignment, 'answered', account, student);
    return c.json({ success: true, assignment_answer: { id: answer.id } });
  });

  const answerPath = '/api/assignment_answers/:id{[0-9]+}';

  members.get(answerPath, (c) => {
    const answer = findAnswer(c);
    if (!answer) return c.json({ success: false });
    return c.json({ assignment_answer: answerRecordOf(c, answer), grades: GRADES });
  });

  members.get(`${answerPath}/edit`, (c) => {
    const answer = findAnswer(c);
    if (!answer) return c.json({ success: false });
    return c.json({
      schema: answerSchema,
      data: { assignment_answer: answerRecordOf(c, answer) },
    });
  });

  members.put(answerPath, async (c) => {
    const answer = findAnswer(c);
    const { assignment_answer: sent } = await c.req.json<{
      assignment_answer: Partial<Omit<Answer, 'attachments'>> & { attachments?: SentFile[] };
    }>();
    if (!answer) return c.json({ error: 'not allowed' }, 403);
    const isOffline = !!c.req.query('offline_evaluation');
    // The attachments come after the sent values, because those hold files in the form's shape and
    // not as stored. An online edit also clears the remarks and sets the status to 0, so the
    // answer counts as new again.
    Object.assign(answer, sent, {
      attachments: updatedFiles(c.var.school, answer.attachments, sent.attachments),
      ...(!isOffline && { status: 0, remarks: '', submitted_on: timeText(new Date()) }),
    });
    return c.json({ success: true, assignment_answer: { id: answer.id } });
  });

  // Both routes do the same work; only the path, the status and the kind of log entry differ.
  for (const [name, status] of [
    ['accept', 'ACCEPTED'],
    ['reject', 'REJECTED'],
  ] as const)
    members.patch(`${answerPath}/${name}`, staff, async (c) => {
      const answer = findAnswer(c);
      if (!answer || !mayChange(c.var.school, c.var.account, answer.assignment))
        return c.json({ success: false });
      const { total_marks, grade_awarded, remarks } = await c.req.json<Partial<Answer>>();
      log(
        answer.assignment,
        name === 'accept' ? 'accepted' : 'rejected',
        c.var.account,
        answer.student,
      );
      // Fields that are missing or null keep their stored value. Zero marks and empty remarks are
      // real values and are stored, which || would not do.
      Object.assign(answer, {
        status,
        remarks: remarks ?? answer.remarks,
        total_marks: total_marks ?? answer.total_marks,
        grade_awarded: grade_awarded ?? answer.grade_awarded,
      });
      return c.json({ success: true });
    });
};
