import { Id } from '../models/model';

/** Whom a login can be used as: an employee, a student, or a guardian on behalf of one ward. */
export interface Account {
  id: Id;
  /** As the server calls it: see `roleOf`. */
  role: string;
  /** The login's token and own user id; a guardian's wards share theirs. */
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

/** A login as the sign-in reply names it; a guardian's profile is the list of the wards. */
export interface Login {
  role: string;
  userId: Id;
  accessToken: string;
  profile: Profile | Profile[] | null;
}

export const accountsOf = (logins: Login[]): Account[] =>
  logins.flatMap(({ role, userId, accessToken: token, profile }) =>
    [profile ?? []].flat().map((one) => ({ ...one, role, token, userId })),
  );
