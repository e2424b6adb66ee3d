import { createHash } from 'node:crypto';
import {
  createPeople,
  type Employee,
  type Guardian,
  type Person,
  type SchoolData,
  type Student,
} from './people.ts';
import { alnoor } from '../school-data/alnoor.ts';
import { hilltop } from '../school-data/hilltop.ts';
import { riverside } from '../school-data/riverside.ts';

/**
 * The role and the rights of an account decide what the user sees. The administrator and the gate
 * keeper are employees with rights. Accounts with the same `mobile_phone` and `email` belong to one
 * person.
 */
export interface Account {
  username: string;
  password: string;
  role: 'employee' | 'student' | 'guardian';
  rights: ('administrator' | 'gate')[];
  user_id: number;
  access_token: string;
  /** After signing in, the user must first choose a new password. */
  must_change_password?: boolean;
  /** The user can't sign in any more. */
  closed?: boolean;
  /** How the school sends the code that the user must enter after the password. */
  second_factor?: 'sms' | 'email' | 'both';
  full_name: string;
  mobile_phone: string;
  email: string;
  employee?: Employee;
  /** The student, or the children of a guardian. */
  students: Student[];
}

export interface School
  extends
    Omit<SchoolData, 'employees' | 'subjects' | 'classes' | 'otherAccounts'>,
    ReturnType<typeof createPeople> {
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

/** Creates new schools, so that tests share no data. */
export const createSchools = (): School[] =>
  [riverside, hilltop, alnoor].map((data) => {
    const people = createPeople(data);
    const { employees: _, subjects: __, classes: ___, otherAccounts, ...details } = data;
    return { ...details, ...people, accounts: createAccounts(people, otherAccounts) };
  });

function createAccounts(
  { employees, students, guardians }: Pick<School, 'employees' | 'students' | 'guardians'>,
  otherAccounts: SchoolData['otherAccounts'],
) {
  const accounts: Account[] = [];
  const add = (username: string, person: Person, rest: Partial<Account>) =>
    accounts.push({
      username,
      password: PASSWORD,
      role: 'employee',
      rights: [],
      user_id: person.user_id,
      // The token is the same after a restart, so that users stay signed in when the code changes.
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
    const children = students.filter((student) => student.guardians.includes(guardian));
    add(username, guardian, { role: 'guardian', students: children, ...rest });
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

  // One person with two accounts. Signing in with a code shows both.
  addEmployee('colleague', parentTeacher);
  addGuardian(
    'colleague.family',
    guardians.find(({ email }) => email === parentTeacher.email)!,
  );

  const findEmployee = (username: keyof SchoolData['otherAccounts']) =>
    employees.find(({ full_name }) => full_name === otherAccounts[username])!;
  addEmployee('careful', findEmployee('careful'), { second_factor: 'both' });
  addEmployee('newcomer', findEmployee('newcomer'), { must_change_password: true });

  // Builds in demo mode use these accounts. The password is the user name with a fixed ending.
  const password = (username: string) => ({ password: `${username}-demo` });
  addEmployee('demo.teacher', findEmployee('demo.teacher'), password('demo.teacher'));
  addStudent('demo.student', students[1], password('demo.student'));
  addGuardian('demo.parent', students[2].guardians[0], password('demo.parent'));

  addEmployee('former', findEmployee('former'), { closed: true });
  return accounts;
}

/** Keeps separate data for each school. `make` creates the data when it is first needed. */
export function perSchool<Data>(make: (school: School) => Data): (school: School) => Data {
  const bySchool = new WeakMap<School, Data>();
  return (school) => {
    if (!bySchool.has(school)) bySchool.set(school, make(school));
    return bySchool.get(school)!;
  };
}
