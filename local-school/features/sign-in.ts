/*
 * Signs users in by password and, for accounts with a second factor, by a code. The password step
 * replies with either a token record or a challenge token, which the client sends back with the
 * code or trades for a new one. Pending codes are kept per school under their challenge token.
 * Password changes and sign-out write to the account object itself, so later requests see them.
 */
import { randomUUID } from 'node:crypto';
import { codesOf, MAX_ATTEMPTS, sendCode, VALID_SECONDS } from '../codes.ts';
import type { Feature } from '../feature.ts';
import type { Account } from '../records/schools.ts';

/** The record of an account in the sign-in reply. */
export function tokenRecord(account: Account) {
  const profiles = account.students.map(({ id, full_name, profile_photo, batch, guardians }) => ({
    id,
    full_name,
    profile_photo,
    batch_course_name: batch.course.course_name,
    batch_name: batch.name,
    guardian_name: guardians[0]?.full_name,
  }));
  const { employee } = account;
  // An employee record decides the profile first. Without one, a guardian gets a list with all
  // children, even if there is only one, and a student gets a single object.
  return {
    username: account.username,
    role: account.role,
    access_token: account.access_token,
    user_id: account.user_id,
    // Some schools send this field as a text.
    password_reset_required: account.must_change_password ? '1' : 0,
    profile: employee
      ? {
          id: employee.id,
          full_name: employee.full_name,
          profile_photo: employee.profile_photo,
          job_title: employee.job_title,
          employee_department_name: employee.department.name,
          employee_position_name: employee.position,
        }
      : account.role === 'guardian'
        ? profiles
        : profiles[0],
  };
}

export const feature: Feature = ({ open, members }) => {
  open.post('/api/v1/auth/login_with_password', async (c) => {
    const { username, password } = await c.req.json<{ username: string; password: string }>();
    // A wrong name and a wrong password end in the same reply.
    const account = c.var.school.accounts.find(
      (account) => account.username === username && account.password === password,
    );
    if (!account)
      return c.json({
        success: true,
        status: 'error',
        code: 'invalid_credentials',
        message: 'The user name or the password is wrong.',
      });
    // Comes after the password check, so only somebody with the right password learns that the
    // account is closed, and before the code, so none is sent for it.
    if (account.closed)
      return c.json({
        success: true,
        status: 'error',
        code: 'account_closed',
        message: "This account is closed. Please ask the school's office.",
      });
    const { second_factor: method, mobile_phone, email } = account;
    if (method)
      return c.json({
        success: true,
        status: 'otp_required',
        method,
        masked_contact: {
          mobile: `******${mobile_phone.slice(-4)}`,
          email: `${email[0]}***@${email.split('@')[1]}`,
        },
        challenge_token: sendCode(c.var.school, [account]),
        expires_in_seconds: VALID_SECONDS,
      });
    return c.json({ success: true, status: 'login_success', token: tokenRecord(account) });
  });

  open.post('/api/v1/auth/verify_otp', async (c) => {
    const { challenge_token, otp_code } = await c.req.json<Record<string, string>>();
    const codes = codesOf(c.var.school);
    const code = codes.get(challenge_token);
    const refuse = (reason: string) => c.json({ success: false, status: 'error', code: reason });
    if (!code) return refuse('challenge_invalid');
    if (code.expires < Date.now()) return refuse('otp_expired');
    // Counts before it compares, so even the right code is refused once the limit is passed. With
    // a limit of 3, that is the fourth try. Tries after the expiry aren't counted.
    if (++code.attempts > MAX_ATTEMPTS) return refuse('otp_max_attempts');
    if (code.value !== otp_code) return refuse('invalid_otp');
    // A code works once. Wrong tries leave it in place for the next one.
    codes.delete(challenge_token);
    const token = tokenRecord(code.accounts[0]);
    return c.json({ success: true, status: 'login_success', token });
  });

  open.post('/api/v1/auth/resend_otp', async (c) => {
    const { challenge_token } = await c.req.json<Record<string, string>>();
    const code = codesOf(c.var.school).get(challenge_token);
    if (!code) return c.json({ success: false, code: 'challenge_invalid' }, 422);
    // The old challenge ends here, so its code can't be used beside the new one. `code` still
    // holds the accounts after the removal. The expiry isn't checked, so an expired code can be
    // replaced too.
    codesOf(c.var.school).delete(challenge_token);
    return c.json({
      success: true,
      challenge_token: sendCode(c.var.school, code.accounts),
      expires_in_seconds: VALID_SECONDS,
    });
  });

  members.post('/api/app_tokens/reset_password', async (c) => {
    const { account } = c.var;
    const { old_password, new_password } = await c.req.json<Record<string, string>>();
    // An account that has to change its password can do so without sending the old one.
    if (!account.must_change_password && old_password !== account.password)
      return c.json({ succes: 0, description: 'invalid_username_or_password' });
    account.password = new_password;
    account.must_change_password = false;
    // Token and flag are changed before `tokenRecord` reads them, so the reply has the new token
    // and no longer asks for a reset.
    account.access_token = randomUUID().replaceAll('-', '');
    return c.json({ succes: 1, token: tokenRecord(account) });
  });

  // The token that ends is the one of the signed-in account, whatever id the path has.
  members.delete('/api/app_tokens/:id', (c) => {
    // The old token is not valid any more.
    c.var.account.access_token = randomUUID();
    return c.json({});
  });
};
