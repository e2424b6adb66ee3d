import { Id } from '../models/model';

/**
 * The access token as it is stored and sent. A guardian's names the ward in use. A student's names
 * the student only when he signed in by password, not after a code, a new password or a change of
 * account.
 */
export function tokenText(role: string, token: string, profileId: Id, byPassword = false): string {
  const namesStudent = role === 'guardian' || (role === 'student' && byPassword);
  return namesStudent ? `${token};student_id=${profileId}` : token;
}
