import { dayText } from './samples.ts';

/**
 * The people and classes of a school. Names follow what the server sends (snake_case), but a record
 * holds more than any reply: pick what a reply has, don't spread.
 */
export interface Person {
  id: number;
  /** What messages, visits and pushes call a person. It is nobody's `id`. */
  user_id: number;
  full_name: string;
  gender: 'f' | 'm';
  /** Empty for some. */
  profile_photo: string;
  mobile_phone: string;
  email: string;
}

export interface Employee extends Person {
  /** "admin" for the head. */
  employee_number: string;
  job_title: string;
  department: Department;
  position: string;
}

export interface Student extends Person {
  admission_no: string;
  /** Null for some. */
  roll_no: string | null;
  date_of_birth: string;
  batch: Batch;
  /** None, one or two. */
  guardians: Guardian[];
}

/** Who works at the school too has a second record, as an employee. */
export type Guardian = Person;

export interface Course {
  id: number;
  course_name: string;
}

/** Some department has the id of some batch, as at real schools. */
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
  /** Subjects of the same group are taught at the same time; each student takes one of them. */
  elective_group?: string;
}

/** Whether a student has a subject: of an elective group, he takes only one. */
export function takes({ id, batch }: Student, subject: Subject): boolean {
  const { elective_group } = subject;
  const choices = batch.subjects.filter((one) => one.elective_group === elective_group);
  return elective_group
    ? choices[id % choices.length] === subject
    : batch.subjects.includes(subject);
}

/** A lesson of the week, or the break. */
export interface Period {
  class_timing_id: number;
  /** 0 is Sunday. */
  weekday: number;
  start_time: string;
  end_time: string;
  /** The subject's, or that of the elective group; empty for the break. */
  subject_name: string;
  /** None in the break; several in an elective lesson. */
  subjects: Subject[];
  classroom_name: string;
}

/** Who belongs to a school: lists with one person a line. Append, and nobody's id changes. */
export interface Roll {
  id: number;
  client_id: string;
  title: string;
  domain: string;
  locale: string;
  rtl: boolean;
  /** Markup. */
  address: string;
  phone: string;
  /** The beginning of everybody's mobile number. */
  mobile: string;
  currency: string;
  weekdays: number[];
  /** What follows an hour before noon, and after it; without it, hours count to 24. */
  halves?: [string, string];
  /**
   * Name, gender, job title, department, position. The first four have accounts: the head, a
   * teacher, the gate keeper, and a teacher who is a guardian too.
   */
  employees: string;
  /** Employees with further accounts, by user name. */
  logins: Record<'careful' | 'newcomer' | 'former' | 'demo.teacher', string>;
  /** Name, code, teachers (with "&" between them), elective group. */
  subjects: string;
  classes: {
    course_name: string;
    name: string;
    age: number;
    tutor?: string;
    attendance_type?: 'SubjectWise';
    /** Where they differ from the school's. */
    subjects?: string;
    /**
     * Name, gender, guardian, the guardian's gender, and the same of a second one. The very first
     * student has a brother or sister.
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

const rows = (list: string) =>
  list
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => line.split(',').map((field) => field.trim()));

export function enrol({ domain, locale, mobile, ...roll }: Roll) {
  /** `number` gives a person his picture and his telephone number. */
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
  const employees = rows(roll.employees).map(
    ([name, gender, job_title, department, position], index): Employee => {
      let place = departments.findIndex((one) => one.name === department);
      if (place < 0)
        place = departments.push({ id: 11 + departments.length, name: department }) - 1;
      return {
        ...person(201 + index, index, name, gender),
        employee_number: index ? `E${201 + index}` : 'admin',
        job_title,
        department: departments[place],
        position,
      };
    },
  );
  const colleague = (name?: string) => employees.find(({ full_name }) => full_name === name);

  const guardians: Guardian[] = [];
  /** The same record for the same name: wards may be brother and sister. */
  const guardian = (name: string, gender: string): Guardian => {
    const known = guardians.find(({ full_name }) => full_name === name);
    if (known) return known;
    const number = guardians.length + 1;
    const { id, user_id, ...made } = person(3000 + number, 400 + number, name, gender);
    // Who works here too is the same person, with one face, telephone and mailbox.
    const { full_name, profile_photo, mobile_phone, email } = colleague(name) ?? made;
    const record = { ...made, id, user_id, full_name, profile_photo, mobile_phone, email };
    guardians.push(record);
    return record;
  };

  const courses: Course[] = [];
  const students: Student[] = [];
  const batches = roll.classes.map((row, index): Batch => {
    const { course_name, name, age, tutor, attendance_type = 'Daily' } = row;
    const id = 11 + index;
    const course = courses.find((one) => one.course_name === course_name) ?? {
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
      tutor: colleague(tutor),
      subjects: rows(row.subjects ?? roll.subjects).map(
        ([name, code, teachers = '', elective_group], place): Subject => ({
          id: id * 100 + place,
          name,
          code,
          teachers: teachers.split('&').flatMap((one) => colleague(one.trim()) ?? []),
          elective_group,
        }),
      ),
      timetable: [],
    };

    rows(row.students).forEach(([name, gender, ...adults], place) => {
      const number = students.length + 1;
      const birthday = new Date();
      birthday.setFullYear(birthday.getFullYear() - age, number % 12, 1 + ((number * 7) % 28));
      students.push({
        ...person(1000 + number, 100 + number, name, gender, 'child'),
        admission_no: `${batch.id}${String(number).padStart(4, '0')}`,
        roll_no: place % 8 === 7 ? null : String(place + 1),
        date_of_birth: dayText(birthday),
        batch,
        guardians: [adults.slice(0, 2), adults.slice(2)].flatMap(([name, gender]) =>
          name ? guardian(name, gender) : [],
        ),
      });
    });
    return batch;
  });
  fillTimetables(batches, roll.weekdays);
  return { departments, employees, courses, batches, students, guardians };
}

/** Each subject comes as often as the others, and nobody teaches two classes at once. */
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
        const isFree = ({ teachers }: Subject) => !teachers.some((one) => busy.has(one));
        const [lesson] = plans[index]
          .filter(({ subjects }) => subjects.every(isFree))
          .sort((a, b) => a.taught - b.taught);
        if (!lesson) return;
        const subjects = hour === BREAK ? [] : lesson.subjects;
        if (subjects.length) lesson.taught++;
        subjects.forEach(({ teachers }) => teachers.forEach((one) => busy.add(one)));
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
