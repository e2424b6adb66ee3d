/*
 * Lets staff find the exams of a course, enter marks and submit them. The app goes from courses to
 * an exam plan, then to the batches and assessments of one group, and finally to the mark sheet of
 * one assessment. `columnsOf`, `marksOf` and `skillsOf` build parts of that sheet, linked by
 * `assessment_id`, which is the id of a column. Posted marks go into the assessment's own map
 * until a submission changes its status, after which they are refused. Derived exams are
 * calculated instead, with a status for each batch.
 */
import { listFor, only, pageOf, type Feature } from '../feature.ts';
import {
  assessmentOf,
  ATTRIBUTES,
  gradesOf,
  groupsOf,
  isEntered,
  SKILLS,
  TYPES,
  type Assessment,
  type Mark,
} from '../records/gradebook.ts';
import type { Student } from '../records/people.ts';
import { daysFromNow } from '../records/samples.ts';

/**
 * The scoring decides what a column accepts: 'marks' leaves out the grade, 'grades' leaves out the
 * marks, and any other value offers both.
 */
function columnsOf({ columns, group, scoring }: Assessment, gradeSet: object) {
  return columns.map(({ id, label, maximum }) => ({
    assessment_id: id,
    assessment_type: TYPES[group.mode as keyof typeof TYPES],
    label,
    ...(scoring !== 'grades' && { marks: { max: maximum } }),
    ...(scoring !== 'marks' && { grade: { items: gradeSet } }),
  }));
}

/**
 * Marks are stored under the student's id and the column's id with a space between, such as "12
 * 340". The route that saves marks must build the same key. Columns without a mark are dropped.
 */
function marksOf({ columns, marks, group }: Assessment, student: Student) {
  const entered = columns.flatMap(({ id, label }) => {
    const mark = marks.get(`${student.id} ${id}`);
    return mark
      ? {
          assessment_id: id,
          assessment_type: TYPES[group.mode as keyof typeof TYPES],
          ...(group.mode === 'subject_attribute_exam' && { name: label }),
          ...mark,
        }
      : [];
  });
  // A student without any mark gets null, not an empty list.
  return entered.length ? entered : null;
}

/**
 * The first name in each entry of `SKILLS` is the skill and the others are its parts. Each is
 * matched to a column by its label, so a changed label would turn the id and the maximum into
 * null.
 */
function skillsOf({ columns }: Assessment) {
  const column = (name: string) => {
    const found = columns.find(({ label }) => label === name);
    return { name, assessment_id: found?.id ?? null, maximum_marks: found?.maximum ?? null };
  };
  return SKILLS.map(([name, ...parts]) => ({
    subject_skills: { ...column(name), sub_skills: parts.map(column) },
  }));
}

/** Courses, their exams, and the marks that teachers enter. */
export const feature: Feature = ({ members }) => {
  // The gate right shuts an employee out of the gradebook, unless they are also an administrator.
  const staff = only(
    ({ role, rights }) =>
      role === 'employee' && (rights.includes('administrator') || !rights.includes('gate')),
  );
  // These lines must stay above the routes, because handlers run in the order in which they are
  // registered. The routes below do not check for staff themselves.
  members.use('/api/assessment_groups/*', staff);
  members.use('/api/assessment_marks/*', staff);
  members.use('/api/assessments/*', staff);

  members.get('/api/assessment_groups/courses', (c) => {
    const { school } = c.var;
    const groups = groupsOf(school).filter(
      ({ year }) => year === Number(c.req.query('academic_year_id')),
    );
    // Going through the courses rather than the groups lists a course once, however many exams it
    // has.
    const courses = school.courses.filter((course) =>
      groups.some((group) => group.course === course),
    );
    // The counts are computed only for the courses on this page. The 3 occurs twice and must
    // agree: 7 courses make 3 pages.
    return c.json({
      success: true,
      courses: listFor(school, pageOf(courses, c.req.query('page'), 3))?.map((course) => ({
        ...course,
        batch_count: school.batches.filter((batch) => batch.course === course).length,
        active_exams_count: groups.filter((group) => group.course === course && group.active)
          .length,
      })),
      pagination: { total_pages: Math.ceil(courses.length / 3) },
    });
  });

  members.get('/api/assessment_groups/', (c) => {
    const { course_id, academic_year_id } = c.req.query();
    const groups = groupsOf(c.var.school).filter(
      ({ course, year }) => course.id === Number(course_id) && year === Number(academic_year_id),
    );
    // The last course has no exam plan.
    if (!groups.length || groups[0].course === c.var.school.courses.at(-1))
      return c.json({ success: false });
    // All groups here belong to one course, so the first can name the plan. Each of the three
    // terms is sent even if it has no groups. For a derived exam, the privilege is also the last
    // part of the path that the next route recognises.
    return c.json({
      success: true,
      exam_plan: {
        name: `${groups[0].course.course_name} planner`,
        assessment_terms: [1, 2, 3].map((term) => ({
          id: term,
          name: `Term ${term}`,
          assessment_groups: groups
            .filter((group) => group.term === term)
            .map(({ id, name, mode, active }) => ({
              id,
              name_with_code: name,
              status: active ? 'active' : 'inactive',
              exam_mode: mode,
              show_inactive_status: false,
              privileges: [mode === 'derived_exam' ? 'derived_exam_groups' : 'assessments'],
            })),
        })),
      },
    });
  });

  members.get('/api/assessment_groups/:id/:kind', (c) => {
    const { school } = c.var;
    const group = groupsOf(school).find(({ id }) => id === Number(c.req.param('id')));
    if (!group) return c.json({ success: false });
    const batches = school.batches.filter(({ course }) => course === group.course);
    if (c.req.param('kind') === 'derived_exam_groups') {
      // The reply copies the statuses before the loop below changes them. The request after a
      // calculation therefore still shows 'calculating_marks', and the next one
      // 'marks_calculated'.
      const reply = {
        success: true,
        derived_assessment_group: {
          id: group.id,
          exam_mode: group.mode,
          batches: batches.map(({ id, name }) => ({
            id,
            name,
            derived_exam_status: group.statuses.get(id),
            calculation_privileges: c.var.account.rights.includes('administrator') || null,
          })),
        },
      };
      // A calculation is finished when the app loads the status for the second time.
      for (const [id, status] of group.statuses)
        if (status === 'calculating_marks') group.statuses.set(id, 'marks_calculated');
      return c.json(reply);
    }
    // Any other kind gets the assessments. The index starts again in each batch, so the dates run
    // one day apart from nine days ago, and the tenth assessment is today. A maximum of 50 is sent
    // as "50.0", and left out for grades.
    return c.json({
      success: true,
      date_format: 'DMY',
      date_seperator: '-',
      assessment_group: {
        id: group.id,
        exam_mode: group.mode,
        batches: batches.map((batch) => ({
          id: batch.id,
          name: batch.name,
          assessments: group.assessments
            .filter((assessment) => assessment.batch === batch)
            .map(({ id, name, maximum, pass, scoring, status }, index) => ({
              id,
              name,
              date: daysFromNow(index - 9, '10:20').toISOString(),
              ...(scoring !== 'grades' && { maximum_marks: maximum.toFixed(1) }),
              pass_criteria: pass,
              scoring_type: scoring,
              submission_status_text: status,
            })),
        })),
      },
    });
  });

  members.post('/api/assessment_groups/:id/calculate', (c) => {
    const group = groupsOf(c.var.school).find(({ id }) => id === Number(c.req.param('id')));
    const batch = Number(c.req.query('batch_id'));
    // The batch must already have a status in this group. That also covers an unknown group and a
    // missing `batch_id`.
    if (!c.var.account.rights.includes('administrator') || !group?.statuses.has(batch))
      return c.json({ error: 'Marks cannot be calculated' });
    // This only marks the start. Loading the group's derived exams is what moves the status on.
    group.statuses.set(batch, 'calculating_marks');
    return c.json({ result: { success: true, status: 'calculating_marks' } });
  });

  members.get('/api/assessment_marks/', (c) => {
    const assessment = assessmentOf(c.var.school, c.req.query('assessment_id'));
    if (!assessment) return c.json({ success: false });
    const { group, students, status, pass, maximum, scoring, formula } = assessment;
    const gradeSet = { grades_details: gradesOf(c.var.school) };
    // The `id` of a student here is not the one in the school's records: student 12 is sent as
    // 90012, with 12 in `former_id`. Marks are saved under the latter, so that is the id to send
    // back.
    return c.json({
      success: true,
      roll_no_enabled: '1',
      group_batch: {
        assessment_type: TYPES[group.mode as keyof typeof TYPES],
        submission_status_text: status,
        pass_criteria: pass,
        maximum_marks: maximum,
        grade_set_details: scoring === 'marks' ? null : gradeSet,
        ...(group.mode === 'subject_skill_exam' && { skill_assessments: skillsOf(assessment) }),
        ...(group.mode === 'subject_attribute_exam' && {
          assessment_attribute_profile: {
            formula,
            maximum_marks: 10,
            assessment_attributes: ATTRIBUTES.map(([name, maximum_marks]) => ({
              name,
              maximum_marks,
            })),
          },
        }),
        students: students.map((student) => ({
          id: student.id + 90_000,
          former_id: student.id,
          full_name: student.full_name,
          roll_number: student.roll_no,
          admission_no: student.admission_no,
          assessment_mark: marksOf(assessment, student),
        })),
      },
      schema_json: { assessment_marks_attributes: { items: [columnsOf(assessment, gradeSet)] } },
    });
  });

  members.post('/api/assessment_marks/', async (c) => {
    const { assessment_id, student_id } = c.req.query();
    const assessment = assessmentOf(c.var.school, assessment_id);
    const student = assessment?.students.find(({ id }) => id === Number(student_id));
    // Marks can be changed only before submission. An unknown student or assessment gets the same
    // answer.
    if (!assessment || !student || assessment.status !== 'marks_not_submitted')
      return c.json({ success: false });
    const body = await c.req.json<{
      assessment: { assessment_marks_attributes: (Mark & { assessment_id: number })[] };
    }>();
    for (const mark of body.assessment.assessment_marks_attributes) {
      const column = assessment.columns.find(({ id }) => id === mark.assessment_id);
      // A mark with only a grade passes the limit, because a missing number becomes NaN and no
      // comparison with NaN is true.
      if (!column || Number(mark.marks) > column.maximum) return c.json({ success: false });
      // Only these three fields are kept, since `marksOf` spreads a stored mark over the fields of
      // its reply. Saving the same student and column again replaces the earlier mark.
      const { marks, grade, is_absent } = mark;
      assessment.marks.set(`${student.id} ${column.id}`, { marks, grade, is_absent });
    }
    return c.json({ success: true });
  });

  members.post('/api/assessments/:id/submission', (c) => {
    const assessment = assessmentOf(c.var.school, c.req.param('id'));
    // Submission fails as long as `isEntered` does not accept the assessment, and its status then
    // stays as it was.
    if (!assessment || !isEntered(assessment))
      return c.json({ result: { success: false, status: 'marks_submission_failed' } });
    assessment.status = 'marks_submitted';
    return c.json({ result: { success: true, status: assessment.status } });
  });
};
