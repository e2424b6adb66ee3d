import type { Person } from './people.ts';
import type { Account, School } from './schools.ts';

export function roleOf(school: School, { user_id }: Person): string {
  if (school.students.some((student) => student.user_id === user_id)) return 'student';
  if (school.guardians.some((guardian) => guardian.user_id === user_id)) return 'guardian';
  return school.employees[0].user_id === user_id ? 'admin' : 'employee';
}

export function everybodyAt({ employees, students, guardians }: School): Person[] {
  return [...employees, ...students, ...guardians];
}

export function personOf(school: School, userId: number | string): Person | undefined {
  return everybodyAt(school).find(({ user_id }) => user_id === Number(userId));
}

/** The members of a department or a class. */
export function membersOf(
  { employees, students }: School,
  groups: 'departments' | 'batches',
  id: number,
  kind: 'student' | 'parent' | 'employee',
): Person[] {
  if (groups === 'departments') return employees.filter(({ department }) => department.id === id);
  const inClass = students.filter(({ batch }) => batch.id === id);
  return kind === 'student' ? inClass : [...new Set(inClass.flatMap(({ guardians }) => guardians))];
}

interface Rights {
  employees?: boolean;
  students?: boolean;
  parents?: boolean;
  frequent?: boolean;
  /** The user sees the name of an administrator who can help. */
  help?: boolean;
}

/** The people that a user can write to. The list of contacts looks different for each of these accounts. */
const RIGHTS: Record<string, Rights> = {
  admin: { employees: true, students: true, parents: true, frequent: true },
  teacher: { students: true, parents: true, frequent: true },
  gate: { employees: true, frequent: true, help: true },
  colleague: { employees: true, students: true, frequent: true },
  student: { frequent: true, help: true },
  guardian: { help: true },
};

export const rightsOf = ({ username, role }: Account) =>
  RIGHTS[username] ?? RIGHTS[role === 'employee' ? 'teacher' : role];
