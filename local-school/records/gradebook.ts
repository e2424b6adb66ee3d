/*
 * Sets up the exams of a school with sample marks and answers questions about them. `groupsOf`
 * makes the exam groups for each course, and its inner `add` gives a group one assessment for each
 * class and subject, with columns and a map of marks. `enterSamples` writes to that map and
 * `isEntered` reads it, both with the student's id and the column's id as the key. No assessment
 * starts as submitted, so `submittedFor` finds none until a status changes.
 */
import { academicYearsOf } from './days.ts';
import { takes, type Batch, type Course, type Student } from './people.ts';
import { chance } from './samples.ts';
import { perSchool, type School } from './schools.ts';

type Scoring = 'marks' | 'grades' | 'marks_and_grades';

/** The mark that a teacher has entered in a column. The fields have the same names as in the request. */
export interface Mark {
  /**
   * An empty string counts as not entered, while 0 is a real mark. `isEntered` looks at the grade
   * only if this is null.
   */
  marks: number | string | null;
  grade: string | null;
  is_absent: boolean;
}

interface Column {
  id: number;
  label: string;
  maximum: number;
}

export interface Assessment {
  id: number;
  name: string;
  group: Group;
  batch: Batch;
  students: Student[];
  scoring: Scoring;
  maximum: number;
  pass: number | null;
  formula: 'sum' | 'average' | 'bestof';
  status: 'marks_not_submitted' | 'marks_submitted' | 'due_passed';
  columns: Column[];
  /** The keys are the ids of the student and the column: "1001 7003". */
  marks: Map<string, Mark>;
}

export interface Group {
  id: number;
  name: string;
  mode: keyof typeof TYPES | 'derived_exam';
  course: Course;
  term: number;
  year: number;
  active: boolean;
  assessments: Assessment[];
  /** Only used for derived exams: the status by the id of the class. */
  statuses: Map<number, string | string[]>;
}

export const TYPES = {
  subject_exam: 'SubjectAssessment',
  subject_skill_exam: 'SkillAssessment',
  subject_attribute_exam: 'AttributeAssessment',
  activity_exam: 'ActivityAssessment',
};

/** The lowest grade comes first, because some schools store them in this order. */
export function gradesOf({ client_id }: School) {
  const [lowest, low, high, highest] =
    client_id === 'alnoor' ? ['ضعيف', 'مقبول', 'جيد جدًا', 'ممتاز'] : ['F', 'C', 'B', 'A'];
  // `enterSamples` relies on the rising order. The minimum can be null, text or a number, so
  // convert it with `Number` before comparing. Null becomes 0, which lets the lowest grade match
  // any mark.
  return [
    { id: 901, name: lowest, minimum_marks: null, pass_criteria: false },
    { id: 902, name: low, minimum_marks: '40', pass_criteria: true },
    { id: 903, name: high, minimum_marks: '60.0', pass_criteria: true },
    { id: 904, name: highest, minimum_marks: 80, pass_criteria: true },
  ];
}

export const ATTRIBUTES: [string, number][] = [
  ['Content', 10],
  ['Pronunciation and intonation', 10],
  ['Body language', 5],
  ['Timing', 5],
];

/** Each skill with its parts. The last skill has none. */
export const SKILLS: [string, ...string[]][] = [
  ['Reading', 'Fluency', 'Understands longer stories', 'Vocabulary'],
  ['Writing', 'Spelling', 'Grammar'],
  ['Speaking'],
];

const SCORINGS: Scoring[] = ['marks', 'marks_and_grades', 'grades'];
const FORMULAS = ['sum', 'average', 'bestof'] as const;

export const groupsOf = perSchool((school) => {
  const [last, active] = academicYearsOf(school);
  // Groups, assessments and columns draw from this one counter, so their ids don't clash within a
  // school. The first group gets 7001.
  let id = 7000;
  const groups: Group[] = [];
  const add = (course: Course, term: number, year: number, name: string, mode: Group['mode']) => {
    const group: Group = {
      id: ++id,
      name,
      mode,
      course,
      term,
      year,
      active: !name.startsWith('Mock'),
      assessments: [],
      statuses: new Map(),
    };
    groups.push(group);
    const batches = school.batches.filter((batch) => batch.course === course);
    batches.forEach((batch, index) => {
      const statuses = ['marks_not_calculated', 'not_scheduled'];
      group.statuses.set(
        batch.id,
        name.startsWith('Report')
          ? batch.subjects.map((subject) => `${subject.name}-no_marks_entered`)
          : statuses[index % 2],
      );
      // Derived exams keep a status for each class but have no assessments of their own.
      if (mode === 'derived_exam') return;
      batch.subjects.slice(0, 5).forEach((subject, subjectIndex) => {
        const maximum = [50, 100, 20][subjectIndex % 3];
        // Each part of a skill becomes a column, and a skill without parts becomes a column
        // itself: 3 + 2 + 1 = 6 columns. Other modes have the attributes or a single column for
        // the subject.
        const columns: [string, number][] =
          mode === 'subject_skill_exam'
            ? SKILLS.flatMap(([skill, ...parts]) =>
                (parts.length ? parts : [skill]).map((part): [string, number] => [part, 10]),
              )
            : mode === 'subject_attribute_exam'
              ? ATTRIBUTES
              : [[subject.name, maximum]];
        // The pass mark is 40%, so 20 of 50, and the fourth subject has none. Last year's
        // assessments and each class's fifth subject are past their due date.
        const assessment: Assessment = {
          id: ++id,
          name: subject.name,
          group,
          batch,
          students: school.students.filter(
            (student) => student.batch === batch && takes(student, subject),
          ),
          scoring: mode === 'activity_exam' ? 'grades' : SCORINGS[subjectIndex % 3],
          maximum,
          pass: subjectIndex === 3 ? null : maximum * 0.4,
          formula: FORMULAS[subjectIndex % 3],
          status: year !== active.id || subjectIndex === 4 ? 'due_passed' : 'marks_not_submitted',
          columns: columns.map(([label, maximum]) => ({ id: ++id, label, maximum })),
          marks: new Map(),
        };
        group.assessments.push(assessment);
        // The first subject has no marks yet, the others have some.
        if (subjectIndex) enterSamples(assessment, gradesOf(school));
      });
    });
  };
  // Without a second academic year, `active` is undefined and the school has no exams.
  if (!active) return groups;
  // The order of these calls decides the ids. `enterSamples` passes column ids to `chance`, so
  // inserting or moving a call also changes the sample marks of the groups after it.
  for (const course of school.courses) {
    add(course, 1, active.id, 'Half-yearly exam (HY)', 'subject_exam');
    add(course, 1, active.id, 'Language skills (LS)', 'subject_skill_exam');
    add(course, 1, active.id, 'Presentations (PR)', 'subject_attribute_exam');
    add(course, 1, active.id, 'Sports day (SD)', 'activity_exam');
    add(course, 2, active.id, 'Half-yearly total (HT)', 'derived_exam');
    add(course, 2, active.id, 'Report - Term 1 (RT)', 'derived_exam');
    add(course, 2, active.id, 'Mock exam (MO)', 'subject_exam');
    add(course, 1, last.id, 'Final exam (FE)', 'subject_exam');
  }
  return groups;
});

/** Enters marks for a third of the class. The second student was absent. */
function enterSamples(
  { students, columns, marks, scoring }: Assessment,
  grades: ReturnType<typeof gradesOf>,
): void {
  // Rounding up gives marks to at least one student of a class that isn't empty: with 10 students,
  // 4 get marks.
  students.slice(0, Math.ceil(students.length / 3)).forEach(({ id }, index) => {
    for (const column of columns) {
      const share = 0.3 + chance(id, column.id) * 0.7;
      // Marks go in steps of 0.5. With a `chance` of 0.51 and a maximum of 50, the share is 0.657,
      // so 32.85 becomes 33. That is 66%, and `findLast` picks the grade that starts at 60.
      const value = Math.round(share * column.maximum * 2) / 2;
      const grade = grades.findLast(
        ({ minimum_marks }) => (value / column.maximum) * 100 >= Number(minimum_marks),
      )!;
      marks.set(`${id} ${column.id}`, {
        marks: scoring === 'grades' ? null : value,
        grade: scoring === 'marks' ? null : grade.name,
        is_absent: index === 1,
      });
    }
  });
}

/**
 * An absent student needs no mark, but still a record in each column. An assessment without
 * students counts as entered, because `every` is true for an empty list.
 */
export const isEntered = ({ students, columns, marks }: Assessment) =>
  students.every(({ id }) =>
    columns.every((column) => {
      const mark = marks.get(`${id} ${column.id}`);
      return !!mark && (mark.is_absent || (mark.marks ?? mark.grade ?? '') !== '');
    }),
  );

/**
 * A missing or non-numeric id becomes NaN, which equals no id, so the result is undefined.
 */
export const assessmentOf = (school: School, id?: string) =>
  groupsOf(school)
    .flatMap(({ assessments }) => assessments)
    .find((assessment) => assessment.id === Number(id));

/** The assessments that a student's family can see, because their marks are submitted. */
export const submittedFor = (school: School, student: Student) =>
  groupsOf(school)
    .flatMap(({ assessments }) => assessments)
    .filter(({ status, students }) => status === 'marks_submitted' && students.includes(student));
