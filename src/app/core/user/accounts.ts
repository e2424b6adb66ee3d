import { Id } from '../models/model';

/** An account that the user can open: an employee, a student, or one child of a guardian. */
export interface Account {
  id: Id;
  /** The server's name for the role. Use `roleOf` to read it. */
  role: string;
  /** Token and user id of the login. All children of a guardian have the same ones. */
  token: string;
  userId: Id;
  fullName: string;
  profilePhoto?: string;
  batchCourseName?: string;
  batchName?: string;
  guardianName?: string | null;
  employeeDepartmentName?: string;
  employeePositionName?: string;
  jobTitle?: string;
}

type Profile = Omit<Account, 'role' | 'token' | 'userId'>;

/** A login in the reply to a sign-in. For a guardian, `profile` is the list of the children. */
export interface Login {
  role: string;
  userId: Id;
  accessToken: string;
  profile: Profile | Profile[] | null;
}

export const accountsOf = (logins: Login[]): Account[] =>
  logins.flatMap(({ role, userId, accessToken: token, profile }) =>
    [profile ?? []].flat().map((person) => ({ ...person, role, token, userId })),
  );
