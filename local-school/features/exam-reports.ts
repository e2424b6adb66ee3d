/*
 * Lists the classes of a student and the reports for one of them, each with a link to a document.
 * For the current class the reports come from the submitted marks, and for other classes they are
 * fixed.
 */
import { listFor, only, type Feature } from '../feature.ts';
import { submittedFor } from '../records/gradebook.ts';
import { documentLink } from '../servers/documents.ts';

/** The exam reports of a student. They appear when the marks are submitted. */
export const feature: Feature = ({ members }) => {
  const families = only(({ role }) => role !== 'employee');
  const reportOf = (report_name: string) => ({ report_name, pdf_link: documentLink(report_name) });

  members.get('/api/students/all_batches', families, (c) => {
    const { school, studentId } = c.var;
    const { batch } = school.students.find(({ id }) => id === studentId)!;
    // The student's class of last year. New students have none.
    const former = school.batches.findLast(({ id }) => id < batch.id);
    // `former` is the last batch in the list with a smaller id, so it is the nearest one only if
    // the batches are sorted by id.
    return c.json({
      current_batch: batch.full_name,
      current_batch_id: batch.id,
      student_batches: [batch, ...(former ? [former] : [])].map(({ id, full_name }) => ({
        id,
        full_name,
      })),
    });
  });

  members.get('/api/exams/student_reports', families, (c) => {
    const { school, studentId } = c.var;
    const student = school.students.find(({ id }) => id === studentId)!;
    // A missing `batch_id` becomes NaN, which equals no id, so it gets the fixed reports too.
    if (Number(c.req.query('batch_id')) !== student.batch.id)
      return c.json({
        success: 1,
        exam_reports: [
          { section: 'Final exam', report: ['Written part', 'Oral part'].map(reportOf) },
        ],
        overall_reports: [reportOf('Report card of last year')],
      });
    // Groups keep the order in which they first appear among the submitted assessments, and each
    // becomes one section.
    const submitted = Map.groupBy(submittedFor(school, student), ({ group }) => group.name);
    return c.json({
      success: true,
      exam_reports: listFor(
        school,
        [...submitted].map(([section, assessments]) => ({
          section,
          report: assessments.map(({ name }) => reportOf(`${section}, ${name}`)),
        })),
      ),
      overall_reports: listFor(school, []),
    });
  });
};
