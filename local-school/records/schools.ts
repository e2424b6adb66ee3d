import { createHash } from 'node:crypto';
import {
  enrol,
  type Employee,
  type Guardian,
  type Person,
  type Roll,
  type Student,
} from './people.ts';
import { alnoor } from '../rolls/alnoor.ts';
import { hilltop } from '../rolls/hilltop.ts';
import { riverside } from '../rolls/riverside.ts';

/**
 * A login. What it may see follows from its role; the administrator and the gate keeper are
 * employees with rights. Logins with the same `mobile_phone` and `email` belong to one person.
 */
export interface Account {
  username: string;
  password: string;
  role: 'employee' | 'student' | 'guardian';
  rights: ('administrator' | 'gate')[];
  user_id: number;
  access_token: string;
  /** Signed in, this person may do nothing before he has chosen a new password. */
  must_change_password?: boolean;
  /** The school lets this person sign in no longer. */
  closed?: boolean;
  /** Where the code goes that must follow the password. */
  second_factor?: 'sms' | 'email' | 'both';
  full_name: string;
  mobile_phone: string;
  email: string;
  employee?: Employee;
  /** The student, or a guardian's wards. */
  students: Student[];
}

export interface School
  extends Omit<Roll, 'employees' | 'subjects' | 'classes' | 'logins'>, ReturnType<typeof enrol> {
  accounts: Account[];
}

export const PASSWORD = 'school';

export const sampleAccounts = [
  { username: 'admin', who: 'administrator' },
  { username: 'teacher', who: 'teacher' },
  { username: 'gate', who: 'gate keeper' },
  { username: 'student', who: 'student' },
  { username: 'guardian', who: 'guardian of two' },
  { username: 'careful', who: 'teacher with a second factor: the code is printed here' },
  { username: 'newcomer', who: 'teacher who must choose a new password' },
  { username: 'former', who: 'teacher who has left, and is refused' },
];

/** Fresh schools, so that what one test changes no other sees. */
export const createSchools = (): School[] =>
  [riverside, hilltop, alnoor].map((roll) => {
    const people = enrol(roll);
    const { employees: _, subjects: __, classes: ___, logins, ...facts } = roll;
    return { ...facts, ...people, accounts: createAccounts(people, logins) };
  });

function createAccounts(
  { employees, students, guardians }: Pick<School, 'employees' | 'students' | 'guardians'>,
  logins: Roll['logins'],
) {
  const accounts: Account[] = [];
  const add = (username: string, person: Person, rest: Partial<Account>) =>
    accounts.push({
      username,
      password: PASSWORD,
      role: 'employee',
      rights: [],
      user_id: person.user_id,
      // The same after a restart, so that nobody has to sign in anew when the local school changes.
      access_token: createHash('md5').update(`${username} ${person.email}`).digest('hex'),
      full_name: person.full_name,
      mobile_phone: person.mobile_phone,
      email: person.email,
      students: [],
      ...rest,
    });
  const addEmployee = (username: string, employee: Employee, rest: Partial<Account> = {}) =>
    add(username, employee, { employee, ...rest });
  const addStudent = (username: string, student: Student, rest: Partial<Account> = {}) =>
    add(username, student, { role: 'student', students: [student], ...rest });
  const addGuardian = (username: string, guardian: Guardian, rest: Partial<Account> = {}) => {
    const wards = students.filter((student) => student.guardians.includes(guardian));
    add(username, guardian, { role: 'guardian', students: wards, ...rest });
  };

  const [head, teacher, gateKeeper, parentTeacher] = employees;
  const [guardian] = students[0].guardians;
  addEmployee('admin', head, { rights: ['administrator', 'gate'] });
  addEmployee('teacher', teacher);
  addEmployee('gate', gateKeeper, { rights: ['gate'] });
  addStudent(
    'student',
    students.findLast(({ guardians }) => guardians.includes(guardian))!,
  );
  addGuardian('guardian', guardian);

  // One person with two logins, to whom a code sign-in shows both.
  addEmployee('colleague', parentTeacher);
  addGuardian(
    'colleague.family',
    guardians.find(({ email }) => email === parentTeacher.email)!,
  );

  const named = (username: keyof Roll['logins']) =>
    employees.find(({ full_name }) => full_name === logins[username])!;
  addEmployee('careful', named('careful'), { second_factor: 'both' });
  addEmployee('newcomer', named('newcomer'), { must_change_password: true });

  // The accounts that builds in demo mode try: the name and a fixed ending make the password.
  const password = (username: string) => ({ password: `${username}-demo` });
  addEmployee('demo.teacher', named('demo.teacher'), password('demo.teacher'));
  addStudent('demo.student', students[1], password('demo.student'));
  addGuardian('demo.parent', students[2].guardians[0], password('demo.parent'));

  addEmployee('former', named('former'), { closed: true });
  return accounts;
}

/** Data that each school has for itself, made when it is first asked for. */
export function perSchool<Data>(make: (school: School) => Data): (school: School) => Data {
  const bySchool = new WeakMap<School, Data>();
  return (school) => {
    if (!bySchool.has(school)) bySchool.set(school, make(school));
    return bySchool.get(school)!;
  };
}
