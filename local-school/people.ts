import { dayText } from './feature.ts';

/** The people and classes of a school. Names follow what the server sends (snake_case). */
export interface Person {
  full_name: string;
  gender: 'f' | 'm';
  /** Empty for some. */
  profile_photo: string;
  mobile_phone: string;
  email: string;
}

export interface Employee extends Person {
  id: number;
  job_title: string;
  department: string;
  position: string;
}

export interface Student extends Person {
  id: number;
  admission_no: string;
  roll_no: string;
  date_of_birth: string;
  batch: Batch;
  guardian: Person;
}

export interface Batch {
  id: number;
  course_name: string;
  name: string;
  subjects: Subject[];
  timetable: Period[];
}

export interface Subject {
  id: number;
  name: string;
  code: string;
  teacher: Employee;
}

/** A lesson of the week, or the break, which has no subject. */
export interface Period {
  /** 0 is Sunday. */
  weekday: number;
  start_time: string;
  end_time: string;
  subject?: Subject;
  classroom_name: string;
}

/** Who belongs to a school: lists with one person a line. */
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
  /**
   * Name, gender, job title, department, position. The first four have accounts: the head, a
   * teacher, the gate keeper, and a teacher who is a guardian too.
   */
  employees: string;
  /** Name, code, teacher. */
  subjects: string;
  classes: {
    course_name: string;
    name: string;
    age: number;
    /** Name, gender, guardian, the guardian's gender. The very first one has a brother or sister. */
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
    .trim()
    .split('\n')
    .map((line) => line.split(',').map((field) => field.trim()));

export function enrol({ domain, locale, weekdays, classes, ...roll }: Roll) {
  const people = new Map<string, Person>();
  /** The same person for the same name: a teacher may be a guardian, a guardian have two wards. */
  const person = (full_name: string, gender: string, kind: 'adult' | 'child'): Person => {
    const known = people.get(full_name);
    if (known) return known;
    const number = people.size;
    const address = /^[\w -]+$/.test(full_name) ? full_name.replaceAll(' ', '.') : `user${number}`;
    const look = locale === 'ar' && gender === 'f' && kind === 'adult' ? 'scarf' : kind;
    const made: Person = {
      full_name,
      gender: gender as 'f' | 'm',
      profile_photo: number % 7 === 6 ? '' : `/local/assets/people/${look}/${gender}/${number}.svg`,
      mobile_phone: `${roll.mobile}${number + 100}`,
      email: `${address.toLowerCase()}@${domain}`,
    };
    people.set(full_name, made);
    return made;
  };

  const employees = rows(roll.employees).map(
    ([name, gender, job_title, department, position], index): Employee =>
      Object.assign(person(name, gender, 'adult'), {
        id: 201 + index,
        job_title,
        department,
        position,
      }),
  );

  const students: Student[] = [];
  const batches = classes.map(({ course_name, name, age, students: list }, index): Batch => {
    const id = 11 + index;
    const subjects = rows(roll.subjects).map(([name, code, teacher], place): Subject => ({
      id: id * 100 + place,
      name,
      code,
      teacher: employees.find(({ full_name }) => full_name === teacher)!,
    }));
    const batch: Batch = { id, course_name, name, subjects, timetable: [] };
    for (const weekday of weekdays)
      HOURS.forEach(([start_time, end_time], hour) => {
        // Two places on for the next class: nobody teaches two at once.
        const place = (hour + 3 * weekday + 2 * index) % subjects.length;
        const subject = hour === BREAK ? undefined : subjects[place];
        const classroom_name = String(101 + index);
        batch.timetable.push({ weekday, start_time, end_time, subject, classroom_name });
      });

    rows(list).forEach(([name, gender, guardian, guardianGender], place) => {
      const number = students.length + 1;
      const birthday = new Date();
      birthday.setFullYear(birthday.getFullYear() - age, number % 12, 1 + ((number * 7) % 28));
      students.push({
        ...person(name, gender, 'child'),
        id: 1000 + number,
        admission_no: `${batch.id}${String(number).padStart(4, '0')}`,
        roll_no: String(place + 1),
        date_of_birth: dayText(birthday),
        batch,
        guardian: person(guardian, guardianGender, 'adult'),
      });
    });
    return batch;
  });
  return { employees, batches, students };
}
