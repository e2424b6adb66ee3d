/*
 * Builds the schools in memory, together with the logins that belong to them. createSchools joins
 * the fixed details of each school with a deep copy of the imported lists and calls createAccounts
 * once for each school. The accounts pick people by position, so the order of the imported
 * employees and students decides who signs in as whom.
 */
import { randomUUID } from 'node:crypto';
import { batches, employees, students, type Batch, type Employee, type Student } from './people.ts';

/** A login. What it may see follows from its role; the administrator and the gate keeper are employees with rights. */
export interface Account {
  username: string;
  password: string;
  role: 'employee' | 'student' | 'guardian';
  rights: ('administrator' | 'gate')[];
  /**
   * Unique within one school only: each school gets the same numbers 1 to 5 and the same
   * usernames.
   */
  user_id: number;
  access_token: string;
  employee?: Employee;
  /** The student, or a guardian's wards. */
  students: Student[];
  full_name: string;
}

export interface School {
  id: number;
  client_id: string;
  title: string;
  domain: string;
  locale: string;
  rtl: boolean;
  batches: Batch[];
  students: Student[];
  employees: Employee[];
  accounts: Account[];
}

export const PASSWORD = 'school';

/**
 * Repeats the usernames in createAccounts by hand, so change both together.
 */
export const sampleAccounts = [
  { username: 'admin', who: 'administrator' },
  { username: 'teacher', who: 'teacher' },
  { username: 'gate', who: 'gate keeper' },
  { username: 'student', who: 'student' },
  { username: 'guardian', who: 'guardian of two' },
];

/** Fresh schools, so that what one test changes no other sees. */
export function createSchools(): School[] {
  return [
    {
      id: 101,
      client_id: 'riverside',
      title: 'Riverside School',
      domain: 'riverside.example',
      locale: 'en',
      rtl: false,
    },
    {
      id: 102,
      client_id: 'hilltop',
      title: 'Hilltop Academy',
      domain: 'hilltop.example',
      locale: 'en',
      rtl: false,
    },
    {
      id: 103,
      client_id: 'alnoor',
      title: 'مدرسة النور',
      domain: 'alnoor.example',
      locale: 'ar',
      rtl: true,
    },
  ].map((school) => ({
    ...school,
    ...structuredClone({ batches, students, employees }),
    accounts: createAccounts(),
  }));
}

/**
 * Because rest is spread last, it overrides the defaults. The guardian passes a full_name, since
 * the fallback would take the name of the first ward. Removing the hyphens from a UUID leaves 32
 * lower-case hex digits, the form that the directory's header check expects.
 */
function createAccounts(): Account[] {
  const account = (username: string, user_id: number, rest: Partial<Account>): Account => ({
    username,
    user_id,
    password: PASSWORD,
    role: 'employee',
    rights: [],
    access_token: randomUUID().replaceAll('-', ''),
    students: [],
    full_name: rest.employee?.full_name ?? rest.students?.[0]?.full_name ?? '',
    ...rest,
  });
  return [
    account('admin', 1, { rights: ['administrator', 'gate'], employee: employees[0] }),
    account('teacher', 2, { employee: employees[1] }),
    account('gate', 3, { rights: ['gate'], employee: employees[2] }),
    account('student', 4, { role: 'student', students: [students[0]] }),
    account('guardian', 5, {
      role: 'guardian',
      students: [students[0], students[5]],
      full_name: 'Ruth Okafor',
    }),
  ];
}
