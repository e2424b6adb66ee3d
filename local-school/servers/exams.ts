/*
 * Leads a student through an exam in plain web pages: start_exam shows the form, save_exam stores
 * the answers and finish_exam confirms. The steps link to each other by relative addresses, so
 * they must stay side by side under the same path.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { addAttempt, onlineExamsOf } from '../records/online-exams.ts';
import type { School } from '../records/schools.ts';

const PAGES = '/:school/:student/:exam/online_student_exam';

/** The pages on which students take an exam. The browser sends no token, so the address names the student and the exam. */
export function examPages(schools: School[]): Hono {
  // Path parameters are strings, so the ids are converted before the strict comparison. All three
  // must exist: the `!` has no effect at run time, and an unknown school throws at the next line.
  const find = (params: Record<'school' | 'student' | 'exam', string>) => {
    const school = schools.find(({ client_id }) => client_id === params.school)!;
    const student = school.students.find(({ id }) => id === Number(params.student))!;
    const exam = onlineExamsOf(school).find(({ id }) => id === Number(params.exam))!;
    return { school, student, exam };
  };

  const server = new Hono();
  server.get(`${PAGES}/start_exam`, (c) => {
    const { exam, student } = find(c.req.param());
    // This redirect is absolute, so it works only while these pages are mounted at `/local/exams`.
    if (exam.fault === 'leads to the dashboard')
      return c.redirect('/local/exams/user/mobile_dashboard');
    // The html helper escapes inserted values, so tags left in a question would appear as text;
    // the replace removes them.
    return c.html(
      html`<!doctype html>
        <meta name="viewport" content="width=device-width" />
        <title>${exam.name}</title>
        <body style="font: 1.1rem system-ui; margin: 2rem">
          <h1>${exam.name}</h1>
          <p>${student.full_name}</p>
          <form method="post" action="save_exam">
            ${exam.questions.map(
              ({ text, options }, questionIndex) =>
                html`<fieldset>
                  <legend>${questionIndex + 1}. ${text.replace(/<.*?>/g, '')}</legend>
                  ${
                    options?.map(
                      (option, index) =>
                        html`<label style="display: block; padding: 0.5rem"
                          ><input type="radio" name="q${questionIndex}" value="${index}" />
                          ${option}</label
                        >`,
                    ) ??
                    html`<textarea
                      name="q${questionIndex}"
                      aria-label="Answer ${questionIndex + 1}"
                    ></textarea>`
                  }
                </fieldset>`,
            )}
            <button style="width: 100%; padding: 1rem; font: inherit">Submit</button>
          </form>
        </body>`,
    );
  });
  server.post(`${PAGES}/save_exam`, async (c) => {
    const { school, exam, student } = find(c.req.param());
    const sent = await c.req.parseBody();
    // Keeps one place for each question, so answers[i] belongs to questions[i]. A choice becomes
    // its option index: "0" is a non-empty string, so the first option gives 0 and isn't lost. An
    // unselected question or blank text gives undefined.
    const answers = exam.questions.map(({ options }, questionIndex) => {
      const answer = sent[`q${questionIndex}`] as string | undefined;
      return options && answer ? Number(answer) : answer || undefined;
    });
    addAttempt(school, exam, student, answers);
    // 303 makes the browser fetch the next page with GET, so reloading it doesn't send the answers
    // again.
    return c.redirect('finish_exam', 303);
  });
  server.get(`${PAGES}/finish_exam`, (c) => c.text('Thank you.'));
  server.get('/user/mobile_dashboard', (c) => c.text('The dashboard'));
  return server;
}
