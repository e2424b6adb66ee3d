import { Id } from '../models/model';

/**
 * The access token in the form that the app stores and sends. A guardian's token names the chosen child. A
 * student's token names the student only after a sign-in by password, not after a code, a new password or a
 * change of account.
 */
export function tokenText(role: string, token: string, profileId: Id, byPassword = false): string {
  const namesStudent = role === 'guardian' || (role === 'student' && byPassword);
  return namesStudent ? `${token};student_id=${profileId}` : token;
}
