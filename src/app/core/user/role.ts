export type Role = 'employee' | 'student' | 'guardian';

/** Whose app somebody gets: a school may have roles of its own ("admin"), which are employees'. */
export function roleOf(stored: string | undefined): Role | undefined {
  if (!stored) return undefined;
  return stored === 'student' || stored === 'guardian' ? stored : 'employee';
}
