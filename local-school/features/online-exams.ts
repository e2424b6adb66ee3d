/*
 * Lists a school's online exams, describes one exam with its start address, and shows a student's
 * attempts with their answer sheets. The handlers only read the school's records and reshape them.
 * The result list gives the attempt ids by which the answer sheet is then asked for. Both result
 * paths refuse employees and compare the attempt's student with the request's `studentId`.
 */
import { listFor, only, pageOf, type Feature } from '../feature.ts';
import { attemptsOf, marksFor, onlineExamsOf, resultOf } from '../records/online-exams.ts';
import { daysFromNow } from '../records/samples.ts';

const PER_PAGE = 5;

/** Exams that students take on a web page of the school, and their results. */
export const feature: Feature = ({ members }) => {
  const families = only(({ role }) => role !== 'employee');
  // The dates are worked out anew on each call, with offsets of -1 and 6 days, and not read from
  // the exam. Only the named fields are copied, so the questions don't get into the reply.
  const recordOf = ({
    id,
    name,
    maximum_time,
    pass_percentage,
  }: {
    id: number;
    name: string;
    maximum_time: number;
    pass_percentage: number;
  }) => ({
    id,
    name,
    start_date: daysFromNow(-1, '08:00').toISOString(),
    end_date: daysFromNow(6, '16:30').toISOString(),
    maximum_time,
    pass_percentage,
  });

  members.get('/api/online_exams', (c) => {
    const { school } = c.var;
    return c.json({ success: true, exams: listFor(school, onlineExamsOf(school).map(recordOf)) });
  });

  members.get('/api/online_exams/:id', (c) => {
    const { school, studentId } = c.var;
    // An id that is no number becomes NaN, which equals nothing, so it ends in the same reply as
    // an unknown id.
    const exam = onlineExamsOf(school).find(({ id }) => id === Number(c.req.param('id')));
    // The 404 is only a field of the body. The HTTP status stays 200.
    if (!exam) return c.json({ success: false, status: 404 });
    return c.json({
      success: true,
      blocked: exam.fault === 'blocked',
      exam: recordOf(exam),
      general_instructions: {
        instruction_note: 'Read every question twice.\nYour answers are kept when you submit them.',
        instruction_1: 'Sit where the network is good.',
        instruction_2: 'Have paper and a pen ready.',
        instruction_3: 'Do not leave the page.',
        instruction_4: 'Nobody may help you.',
      },
      exam_start_url: `/local/exams/${school.client_id}/${studentId}/${exam.id}/online_student_exam/start_exam`,
    });
  });

  members.get('/api/online_student_exam_result/view_results', families, (c) => {
    const { school, studentId } = c.var;
    // `map` has made a new array by then, so `reverse` doesn't turn the stored attempts round.
    const result = attemptsOf(school)
      .filter(({ student }) => student.id === studentId)
      .map((attempt) => ({
        id: attempt.id,
        start_time: attempt.start.toISOString(),
        ...resultOf(attempt),
      }))
      .reverse();
    return c.json({ success: true, result: listFor(school, result) });
  });

  members.get('/api/online_student_exam_result/:id/view_answersheet', families, (c) => {
    const { school, studentId } = c.var;
    const attempt = attemptsOf(school).find(({ id }) => id === Number(c.req.param('id')));
    // Another student's attempt gets the same reply as an id that doesn't exist.
    if (!attempt || attempt.student.id !== studentId)
      return c.json({ success: false, error: 'There is no such answer sheet.' });
    const { exam, student, start, end, answers } = attempt;
    const questions = exam.questions.map((question, questionIndex) => {
      // In exam 3, option 2 of the second question gets 3 * 1000 + 1 * 10 + 2 = 3012. Ids stay
      // unique with up to 10 options a question and 100 questions an exam. They come from the
      // index before the options are reversed, so the answers still point at the right option.
      const idOf = (option: number) => exam.id * 1000 + questionIndex * 10 + option;
      const answer = answers[questionIndex];
      // The answer is tested by type because option 0 is a valid choice. Zero marks become
      // undefined and are missing from the reply.
      return {
        question_number: questionIndex + 1,
        mark: question.mark,
        question_text: question.text,
        ...(question.options
          ? {
              question_format: 'objective_single_answer',
              // The options can have any order.
              answer_options: question.options
                .map((option, index) => ({ id: idOf(index), option }))
                .reverse(),
              answer: typeof answer === 'number' ? [idOf(answer)] : undefined,
              correct_answer: [idOf(question.correctOption!)],
              marks_obtained: marksFor(question, answer) || undefined,
            }
          : { question_format: 'descriptive', answer }),
      };
    });
    // Questions are numbered before the page is cut out, so the numbers run on from page to page.
    // 12 questions give ceil(12 / 5) = 3 pages.
    return c.json({
      success: true,
      exam_details: {
        attendee_name: student.full_name,
        batch_name: student.batch.full_name,
        attended_on: start.toLocaleDateString('en-GB', { dateStyle: 'long' }),
        start_time: start.toISOString(),
        end_time: end.toISOString(),
        ...resultOf(attempt),
      },
      pagination: {
        question_per_page: PER_PAGE,
        total_pages: Math.ceil(questions.length / PER_PAGE),
      },
      questions: pageOf(questions, c.req.query('page'), PER_PAGE),
    });
  });
};
