export type Role = 'employee' | 'student' | 'guardian';

/** Turns the server's name for a role into one of the three roles: `roleOf('admin')` returns "employee". */
export function roleOf(stored: string | undefined): Role | undefined {
  if (!stored) return undefined;
  return stored === 'student' || stored === 'guardian' ? stored : 'employee';
}
