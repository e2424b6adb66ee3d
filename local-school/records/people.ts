import { dayText } from './samples.ts';

/**
 * The people and classes of a school. The fields have the names of the real server (snake_case), but
 * a record has more fields than any reply. So copy single fields into a reply, not the whole record.
 */
export interface Person {
  id: number;
  /** Identifies a person in messages, visits and pushes. It is never equal to anybody's `id`. */
  user_id: number;
  full_name: string;
  gender: 'f' | 'm';
  /** Empty if the person has no photo. */
  profile_photo: string;
  mobile_phone: string;
  email: string;
}

export interface Employee extends Person {
  /** "admin" for the head of the school. */
  employee_number: string;
  job_title: string;
  department: Department;
  position: string;
}

export interface Student extends Person {
  admission_no: string;
  /** Null for every eighth student of a class. */
  roll_no: string | null;
  date_of_birth: string;
  batch: Batch;
  /** None, one or two. */
  guardians: Guardian[];
}

/** A guardian who works at the school has a second record, as an employee. */
export type Guardian = Person;

export interface Course {
  id: number;
  course_name: string;
}

/** A department and a class can have the same id, as at real schools. */
export interface Department {
  id: number;
  name: string;
}

/** A class of a course. */
export interface Batch {
  id: number;
  course: Course;
  name: string;
  /** "Grade 5 - A". */
  full_name: string;
  /** Whether attendance is taken once a day or in each lesson. */
  attendance_type: 'Daily' | 'SubjectWise';
  tutor?: Employee;
  subjects: Subject[];
  timetable: Period[];
}

export interface Subject {
  id: number;
  name: string;
  code: string;
  /** None, one or two. */
  teachers: Employee[];
  /** Subjects of the same group are taught at the same time. Each student takes one of them. */
  elective_group?: string;
}

export function takes({ id, batch }: Student, subject: Subject): boolean {
  const { elective_group } = subject;
  const choices = batch.subjects.filter((subject) => subject.elective_group === elective_group);
  return elective_group
    ? choices[id % choices.length] === subject
    : batch.subjects.includes(subject);
}

/** A lesson or a break in the timetable of a week. */
export interface Period {
  class_timing_id: number;
  /** 0 is Sunday. */
  weekday: number;
  start_time: string;
  end_time: string;
  /** The name of the subject or of the elective group. Empty for a break. */
  subject_name: string;
  /** Empty for a break. Elective lessons have several subjects. */
  subjects: Subject[];
  classroom_name: string;
}

/** The data of a school. Lists have one entry in each line. Add new ones at the end, or other ids change. */
export interface SchoolData {
  id: number;
  client_id: string;
  title: string;
  domain: string;
  locale: string;
  rtl: boolean;
  /** HTML. */
  address: string;
  phone: string;
  /** The first digits of all mobile numbers. */
  mobile: string;
  currency: string;
  weekdays: number[];
  /** Without these texts, the school uses the 24-hour clock. */
  amPm?: [string, string];
  /**
   * Name, gender, job title, department, position. The first four have accounts: the head, a
   * teacher, the gate keeper, and a teacher who is also a guardian.
   */
  employees: string;
  /** More employees with an account: the user name and the employee's name. */
  otherAccounts: Record<'careful' | 'newcomer' | 'former' | 'demo.teacher', string>;
  /** Name, code, teachers (with "&" between them), elective group. */
  subjects: string;
  classes: {
    course_name: string;
    name: string;
    age: number;
    tutor?: string;
    attendance_type?: 'SubjectWise';
    /** Only for classes whose subjects differ from those of the school. */
    subjects?: string;
    /**
     * Name, gender, name and gender of a guardian, and the same for a second guardian. The first
     * student of a school needs a brother or sister, because the account `guardian` has two children.
     */
    students: string;
  }[];
}

const HOURS = [
  ['08:15', '09:00'],
  ['09:10', '09:55'],
  ['10:20', '11:05'],
  ['11:15', '12:00'],
  ['12:00', '12:40'],
  ['12:40', '13:25'],
  ['13:35', '14:20'],
];
const BREAK = 4;

const parseList = (list: string) =>
  list
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => line.split(',').map((field) => field.trim()));

export function createPeople({ domain, locale, mobile, ...data }: SchoolData) {
  /** `number` decides the person's photo and phone number. */
  const person = (
    id: number,
    number: number,
    full_name: string,
    gender: string,
    kind: 'adult' | 'child' = 'adult',
  ): Person => {
    const address = /^[\w -]+$/.test(full_name) ? full_name.replaceAll(' ', '.') : `user${id}`;
    const look = locale === 'ar' && gender === 'f' && kind === 'adult' ? 'scarf' : kind;
    return {
      id,
      user_id: 5000 + id,
      full_name,
      gender: gender as 'f' | 'm',
      profile_photo: number % 7 === 6 ? '' : `/local/assets/people/${look}/${gender}/${number}.svg`,
      mobile_phone: `${mobile}${100 + number}`,
      email: `${address.toLowerCase()}@${domain}`,
    };
  };

  const departments: Department[] = [];
  const employees = parseList(data.employees).map(
    ([name, gender, job_title, department, position], index): Employee => {
      let departmentIndex = departments.findIndex(({ name }) => name === department);
      if (departmentIndex < 0)
        departmentIndex = departments.push({ id: 11 + departments.length, name: department }) - 1;
      return {
        ...person(201 + index, index, name, gender),
        employee_number: index ? `E${201 + index}` : 'admin',
        job_title,
        department: departments[departmentIndex],
        position,
      };
    },
  );
  const findEmployee = (name?: string) => employees.find(({ full_name }) => full_name === name);

  const guardians: Guardian[] = [];
  /** Returns the same record for the same name, because a guardian can have several children. */
  const guardian = (name: string, gender: string): Guardian => {
    const existing = guardians.find(({ full_name }) => full_name === name);
    if (existing) return existing;
    const number = guardians.length + 1;
    const { id, user_id, ...created } = person(3000 + number, 400 + number, name, gender);
    // A guardian who works here has the same photo, phone number and e-mail address in both records.
    const { full_name, profile_photo, mobile_phone, email } = findEmployee(name) ?? created;
    const record = { ...created, id, user_id, full_name, profile_photo, mobile_phone, email };
    guardians.push(record);
    return record;
  };

  const courses: Course[] = [];
  const students: Student[] = [];
  const batches = data.classes.map((row, index): Batch => {
    const { course_name, name, age, tutor, attendance_type = 'Daily' } = row;
    const id = 11 + index;
    const course = courses.find((course) => course.course_name === course_name) ?? {
      id: 31 + courses.length,
      course_name,
    };
    if (!courses.includes(course)) courses.push(course);
    const batch: Batch = {
      id,
      course,
      name,
      full_name: `${course_name} - ${name}`,
      attendance_type,
      tutor: findEmployee(tutor),
      subjects: parseList(row.subjects ?? data.subjects).map(
        ([name, code, teachers = '', elective_group], subjectIndex): Subject => ({
          id: id * 100 + subjectIndex,
          name,
          code,
          teachers: teachers.split('&').flatMap((teacher) => findEmployee(teacher.trim()) ?? []),
          elective_group,
        }),
      ),
      timetable: [],
    };

    parseList(row.students).forEach(([name, gender, ...adults], studentIndex) => {
      const number = students.length + 1;
      const birthday = new Date();
      birthday.setFullYear(birthday.getFullYear() - age, number % 12, 1 + ((number * 7) % 28));
      students.push({
        ...person(1000 + number, 100 + number, name, gender, 'child'),
        admission_no: `${batch.id}${String(number).padStart(4, '0')}`,
        roll_no: studentIndex % 8 === 7 ? null : String(studentIndex + 1),
        date_of_birth: dayText(birthday),
        batch,
        guardians: [adults.slice(0, 2), adults.slice(2)].flatMap(([name, gender]) =>
          name ? guardian(name, gender) : [],
        ),
      });
    });
    return batch;
  });
  fillTimetables(batches, data.weekdays);
  return { departments, employees, courses, batches, students, guardians };
}

/** All subjects get about the same number of lessons. No teacher has two lessons at the same time. */
function fillTimetables(batches: Batch[], weekdays: number[]): void {
  const plans = batches.map(({ subjects }) =>
    [...Map.groupBy(subjects, ({ id, elective_group }) => elective_group ?? id).values()].map(
      (subjects) => ({ subjects, taught: 0 }),
    ),
  );
  for (const weekday of weekdays)
    HOURS.forEach(([start_time, end_time], hour) => {
      const busy = new Set<Employee>();
      batches.forEach(({ id, timetable }, index) => {
        const isFree = ({ teachers }: Subject) => !teachers.some((teacher) => busy.has(teacher));
        const [lesson] = plans[index]
          .filter(({ subjects }) => subjects.every(isFree))
          .sort((a, b) => a.taught - b.taught);
        if (!lesson) return;
        const subjects = hour === BREAK ? [] : lesson.subjects;
        if (subjects.length) lesson.taught++;
        subjects.forEach(({ teachers }) => teachers.forEach((teacher) => busy.add(teacher)));
        timetable.push({
          class_timing_id: id * 100 + hour,
          weekday,
          start_time,
          end_time,
          subject_name: subjects[0]?.elective_group ?? subjects[0]?.name ?? '',
          subjects,
          classroom_name: String(101 + index),
        });
      });
    });
}
