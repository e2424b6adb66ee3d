import { listFor, pageOf, type Feature } from '../feature.ts';
import { academicYearsOf, currentYearOf } from '../records/days.ts';
import { chance, daysFromNow, dayText } from '../records/samples.ts';
import { perSchool, type School } from '../records/schools.ts';
import { graphOf, head, pagination, rangeIn, UNREADABLE } from '../statistics.ts';

interface Named {
  id: number;
  name: string;
}

/** A person who has asked about a place at the school, or has applied for one. */
interface Candidate {
  id: number;
  full_name: string;
  day: string;
  year: number;
  course?: number;
  /** Missing for new candidates. */
  stage?: Named;
}

const withIds = (first: number, names: string[]): Named[] =>
  names.map((name, index) => ({ id: first + index, name }));

const STAGES = withIds(81, ['Processed', 'Qualified', 'Contacted', 'Rejected']);
const STATUSES = withIds(91, ['pending', 'alloted', 'discarded', 'waiting list']);
/** Last year, the school had no waiting list. */
const statusesIn = (school: School, year: number) =>
  year === academicYearsOf(school)[0]?.id ? STATUSES.slice(0, 3) : STATUSES;

/** Each year has its own courses. Last year had one course less. */
const coursesIn = (school: School, year: number) =>
  school.courses
    .slice(year === academicYearsOf(school)[0]?.id ? 1 : 0)
    .map(({ id, course_name }) => ({ id: year * 100 + id, course: { course_name } }));

const candidatesOf = perSchool((school) => {
  const years = academicYearsOf(school).slice(1);
  const candidates = (kind: number, length: number, stages: Named[]): Candidate[] =>
    years.length
      ? Array.from({ length }, (_, index) => {
          const { id: year } = years[Math.floor(chance(index, kind) * 2)];
          const courses = coursesIn(school, year);
          return {
            id: kind * 1000 + index,
            full_name: school.students[(index * 7 + kind) % school.students.length].full_name,
            day: dayText(daysFromNow(-Math.floor(chance(kind, index) * 290))),
            year,
            course: index % 9 === 4 ? undefined : courses[index % courses.length].id,
            stage: [undefined, ...stages][index % (stages.length + 1)],
          };
        })
      : [];
  return { enquiries: candidates(3, 412, STAGES), applicants: candidates(4, 236, STATUSES) };
});

/** The students who were admitted this year. */
const admittedOf = (school: School) =>
  school.students
    .filter((_, index) => index % 3 === 0)
    .map((student) => ({
      student,
      day: dayText(daysFromNow(-Math.floor(chance(student.id) * 290))),
    }));

/** Reports about enquiries, applications and admissions. */
export const feature: Feature = ({ members }) => {
  members.get('/api/analytics/admissions_and_registrations', head, (c) => {
    const { school } = c.var;
    const year = currentYearOf(school);
    if (!year) return c.json({ error: 'ApplicantStatisticsQuery::NoAcademicYear' }, 500);
    const range = rangeIn(c, year);
    if (!range) return c.json(UNREADABLE, 422);
    const { enquiries, applicants } = candidatesOf(school);
    const [enquiry, applied, admitted] = [enquiries, applicants, admittedOf(school)].map((all) =>
      all.filter(({ day }) => range.isIn(day)),
    );
    const entries = Object.entries({ enquiry, applicants: applied, admissions: admitted });
    return c.json({
      success: true,
      data: {
        graph_data: graphOf(
          entries.flatMap(([series, rows]) => rows.map(({ day }) => ({ day, series, value: 1 }))),
        ),
        statistics: {
          enquiries_total: enquiry.length,
          applicants_total: applied.length,
          admissions_total: admitted.length,
        },
      },
      current_academic_year: { start_date: year.start_date, end_date: year.end_date },
    });
  });

  /** Adds the route for a list of candidates. `keys` are the names of its filters in the query. */
  const candidates = (
    path: string,
    list: 'enquiries' | 'applicants',
    stageField: string,
    keys: { stage: string; course: string },
  ) =>
    members.get(path, head, (c) => {
      const { school } = c.var;
      const range = rangeIn(c);
      if (!range) return c.json(UNREADABLE, 422);
      const idIn = (key: string) => Number(c.req.query(key)) || undefined;
      const [year, stage, course] = ['academic_year_id', keys.stage, keys.course].map(idIn);
      const rows = candidatesOf(school)[list].filter(
        (candidate) =>
          range.isIn(candidate.day) &&
          (!year || candidate.year === year) &&
          (!stage || candidate.stage?.id === stage) &&
          (!course || candidate.course === course),
      );
      return c.json({
        success: true,
        data: listFor(
          school,
          pageOf(rows, c.req.query('page')).map((candidate) => ({
            id: candidate.id,
            full_name: candidate.full_name,
            registration_course:
              coursesIn(school, candidate.year).find(({ id }) => id === candidate.course) ?? null,
            [stageField]: candidate.stage ?? null,
          })),
        ),
        pagination: pagination(rows, 10),
      });
    });
  candidates('/api/applicant_enquiries', 'enquiries', 'applicant_enquiry_stage', {
    stage: 'applicant_enquiry_stage_id',
    course: 'active_course_id',
  });
  candidates('/api/applicants', 'applicants', 'application_status', {
    stage: 'application_status_id',
    course: 'registration_course_id',
  });

  members.get('/api/students', async (c, next) => {
    // Requests without this type search for people: see `person-search.ts`.
    if (c.req.query('fetch_type') !== 'admission_report') return next();
    if (!c.var.account.rights.includes('administrator'))
      return c.json({ error: 'not allowed' }, 403);
    const range = rangeIn(c);
    if (!range) return c.json(UNREADABLE, 422);
    const course = Number(c.req.query('course_id'));
    const rows = admittedOf(c.var.school).filter(
      ({ student, day }) => range.isIn(day) && (!course || student.batch.course.id === course),
    );
    return c.json({
      success: true,
      data: listFor(
        c.var.school,
        pageOf(rows, c.req.query('page')).map(({ student }) => ({
          id: student.id,
          admission_no: student.admission_no,
          full_name: student.full_name,
          course_name: student.batch.course.course_name,
          batch_name: student.batch.name,
        })),
      ),
      pagination: pagination(rows, 10),
    });
  });

  members.get('/api/applicant_enquiry_stages', head, (c) =>
    c.json({ success: true, data: STAGES }),
  );

  const yearIn = (school: School, year = '') => Number(year) || (currentYearOf(school)?.id ?? 0);
  members.get('/api/application_status', head, (c) => {
    const { school } = c.var;
    const year = yearIn(school, c.req.query('academic_year_id'));
    return c.json({ success: true, data: statusesIn(school, year) });
  });
  for (const path of ['/api/registration_courses', '/api/active_courses'])
    members.get(path, head, (c) => {
      const { school } = c.var;
      const year = yearIn(school, c.req.query('academic_year_id'));
      return c.json({ success: true, data: listFor(school, coursesIn(school, year)) });
    });
};
