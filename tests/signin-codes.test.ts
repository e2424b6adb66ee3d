/*
 * Checks signing in with one-time codes from the local school, both codes requested by mobile
 * number or email and codes demanded as a second factor after the password. Most tests request a
 * code through the page, read it from the school with lastCode and type it into the boxes. The
 * school object is shared between a test and the server side, so tokens and codes must be read at
 * the right moment. Entries in school.faults change how a request is answered, and requests holds
 * what the app has sent.
 */
import type { Page } from 'playwright-core';
import { lastCode } from '../local-school/codes.ts';
import { PASSWORD, type School } from '../local-school/records/schools.ts';
import { accountOf, expect, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { openForm, signIn } from './sign-in.ts';
import { toast } from './screen.ts';

async function openCodeRequest(page: Page) {
  await openForm(page);
  await page.getByText('Sign in with OTP').click();
}

/** Types a code without a tap on the boxes, because they have the focus. */
const typeCode = async (page: Page, code: string) => {
  // Keys typed through page.keyboard go to whatever has the focus, so typing before a box is
  // focused would lose digits.
  await page.locator('code-boxes input:focus').waitFor();
  await page.keyboard.type(code);
};
/**
 * The result can't be the valid code by chance: if the school has issued 0000, this gives 1111,
 * and for a code such as 4821 it gives 0000.
 */
const wrongCode = (school: School) => (lastCode(school) === '0000' ? '1111' : '0000');

test('a code for a mobile number signs in to all accounts with this number', async ({
  page,
  school,
}) => {
  const [riverside] = school.schools;
  // The token is read at the start, because the end of the test needs the old value to see that
  // signing out has replaced it.
  const {
    mobile_phone,
    students,
    access_token: familyToken,
  } = accountOf(school, 'colleague.family');
  await openCodeRequest(page);
  const number = page.getByLabel('Mobile Number');
  const send = page.getByRole('button', { name: 'GET OTP' });
  // Five digits are refused as an invalid number, while the seven digits below pass that check and
  // fail because no account has them.
  await number.fill('12345');
  await send.click();
  await toast(page, 'Invalid mobile number');
  await number.fill('1234567');
  await send.click();
  await toast(page, 'Mobile number is not in records');

  // The Enter key sends the form, too.
  await number.fill(mobile_phone);
  await number.press('Enter');
  await page.getByText('OTP has been sent successfully').waitFor();
  await typeCode(page, wrongCode(riverside));
  await toast(page, 'Invalid OTP');
  await typeCode(page, lastCode(riverside));

  await page.getByRole('heading', { name: students[0].full_name }).waitFor();
  // The code alone must not sign the user in: until the profiles are confirmed, no token may be in
  // the store.
  await expect.poll(() => page.evaluate(() => 'store.accesstokens' in localStorage)).toBe(false);
  await page.getByRole('button', { name: 'Confirm profiles' }).click();
  await page.getByRole('heading', { name: 'Dashboard' }).waitFor();
  const { access_token, full_name } = accountOf(school, 'colleague');
  const token = await page.evaluate(() => localStorage.getItem('store.accesstoken'));
  // The store keeps values as JSON, so the token is compared with its quotes.
  expect(token).toBe(JSON.stringify(access_token));

  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: full_name, expanded: false }).click();
  await page.getByRole('button', { name: 'Swap profile' }).click();
  await page.locator('page-home').getByRole('heading', { name: students[0].full_name }).waitFor();

  // Signing out makes the tokens of both accounts invalid.
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'LOG OUT' }).click();
  // The account is looked up again at every poll, because the page may show the sign-out before
  // the school has changed the tokens.
  await expect.poll(() => accountOf(school, 'colleague').access_token).not.toBe(access_token);
  await expect.poll(() => accountOf(school, 'colleague.family').access_token).not.toBe(familyToken);
});

test('sends exactly the code that the user has typed', async ({ page, school, requests }) => {
  const phone = await installOnPhone(page, 'android');
  await openCodeRequest(page);
  await page.getByLabel('Mobile Number').fill(accountOf(school, 'guardian').mobile_phone);
  await page.getByRole('button', { name: 'GET OTP' }).click();
  const boxes = page.getByRole('textbox', { name: 'Enter your OTP' });
  // Lists the codes in the order of their requests. Requests without an otp_value parameter give
  // null and are dropped.
  const sent = () =>
    requests.map(({ url }) => new URL(url).searchParams.get('otp_value')).filter(Boolean);

  // Half a code is typed before the connection drops. The digits 34 typed afterwards must complete
  // it to 1234, so the boxes have to keep their content through the interruption.
  await typeCode(page, '12');
  await phone.emit('Network.networkStatusChange', { connected: false });
  await page.getByText('No Internet Connection').waitFor();
  await phone.emit('Network.networkStatusChange', { connected: true });
  await page.waitForURL('**/otp');
  // Status 0 stands for a request that gets no proper answer. The app must then show a general
  // error and leave the digits in the boxes, unlike a refusal of the code.
  school.faults.add({ path: 'otp_value', status: 0 });
  await typeCode(page, '34');
  await toast(page, 'Something went wrong');
  await expect.poll(() => boxes.inputValue()).toBe('1234');
  await typeCode(page, '1234');
  await toast(page, 'Invalid OTP');
  await typeCode(page, lastCode(school.schools[0]));
  await page.getByRole('button', { name: 'Confirm profile' }).waitFor();

  // Going back from the confirmation must empty the boxes, or the used code would still be there
  // when 5678 is typed.
  await page.locator('page-login-confirmation').getByRole('button', { name: 'Back' }).click();
  await expect.poll(() => boxes.inputValue()).toBe('');
  await typeCode(page, '5678');
  await expect.poll(sent).toHaveLength(4);
  // The codes sent are 1234, 1234, the valid code and 5678. The valid one, at index 2, is cut out
  // because its value isn't fixed.
  expect(sent().toSpliced(2, 1)).toEqual(['1234', '1234', '5678']);
});

test('a user who contacts the school instead of typing the code can request a new code', async ({
  page,
  school,
}) => {
  const { email } = accountOf(school, 'guardian');
  const phone = await installOnPhone(page, 'android');
  await openCodeRequest(page);
  await page.getByText('Get OTP in email').click();
  const address = page.getByLabel('Email');
  // Typed in capitals, but the last check expects the address as the account has it, so the app
  // has to normalise it.
  await address.fill(email.toUpperCase());
  await page.locator('page-otp-email').getByRole('button', { name: 'GET OTP' }).click();
  await page.locator('page-otp').getByText('Contact your admin').click();
  const contact = page.locator('page-contact-admin');
  await contact.getByText('office@riverside.example').click();
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'mailto:office@riverside.example' }]);
  await contact.getByRole('button', { name: 'Back' }).click();
  // Back leads to the page with the address and skips the page for the code, so that a new code
  // can be requested.
  await page.waitForURL('**/otp-email');
  await expect.poll(() => address.inputValue()).toBe(email);
});

test('users can request a code three more times, each time after a pause', async ({
  page,
  school,
  requests,
}) => {
  const [riverside] = school.schools;
  const { email } = accountOf(school, 'guardian');
  // The clock must be in place before the app starts its timers, or runFor would not move them.
  await page.clock.install();
  await openCodeRequest(page);
  await page.getByText('Get OTP in email').click();
  await page.getByLabel('Email').fill(email);
  await page.locator('page-otp-email').getByRole('button', { name: 'GET OTP' }).click();
  await page.getByText('sent to your registered email').waitFor();

  const resend = page.getByRole('button', { name: 'Resend OTP' });
  for (let sent = 1; sent <= 3; sent++) {
    // The button has to disappear after every request. Without this check, a button that never
    // hides would pass, too.
    await expect.poll(() => resend.isVisible()).toBe(false);
    await page.clock.runFor(5000);
    // The wait starts before the click, because a quick reply could otherwise arrive unnoticed.
    const reply = page.waitForResponse(/otp_resend/);
    await resend.click();
    await reply;
  }
  await page.getByText('Please try after sometime').waitFor();
  expect(requests.filter(({ url }) => url.includes('otp_resend'))).toHaveLength(3);

  // Reaching the limit must not block the user: the code from the last request still works.
  await typeCode(page, lastCode(riverside));
  await page.getByRole('button', { name: 'Confirm profile' }).waitFor();
});

test('asks for a second factor after the password, and can send a new code', async ({
  page,
  school,
}) => {
  const [riverside] = school.schools;
  await page.clock.install();
  await openForm(page);
  await signIn(page, 'careful', PASSWORD);
  // The pattern accepts 05:00 and 04:xx, so the test has almost a minute to get here before the
  // countdown no longer matches.
  await page.getByText(/OTP expires in 0[45]:/).waitFor();

  // Five minutes cover the whole countdown, however much of it has already passed.
  await page.clock.fastForward('05:00');
  await page.getByText('OTP expired', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'Resend OTP' }).click();
  await page.getByText(/OTP expires in 0[45]:/).waitFor();
  await typeCode(page, wrongCode(riverside));
  await toast(page, 'Invalid OTP. Please enter the correct OTP.');
  await typeCode(page, lastCode(riverside));
  await page.getByRole('heading', { name: 'Dashboard' }).waitFor();
});

test('asks for a second factor even if the school doesn’t say where it has sent the code', async ({
  page,
  school,
}) => {
  await openForm(page);
  // The reply demands a code but has no field that tells where the code went. The page must cope
  // with that and still ask for it.
  const body = {
    success: true,
    status: 'otp_required',
    challenge_token: 'x',
    expires_in_seconds: 300,
  };
  school.faults.add({ path: 'login_with_password', status: 200, body });
  await signIn(page, 'careful', PASSWORD);
  await page.getByText('Enter your OTP').waitFor();
});

test('reads the second factor from the SMS on Android', async ({ page, requests }) => {
  const body = 'Your code for Riverside School is 0417.';
  // The simulated SMS reader delivers this text, and the test never types a code itself. As 0417
  // isn't the code that the school issued, the refusal shows that the app has read and sent it.
  await installOnPhone(page, 'android', { 'SmsReader.listen': { body } });
  await openForm(page);
  await signIn(page, 'careful', PASSWORD);
  await toast(page, 'Invalid OTP. Please enter the correct OTP.');
  // This relies on the order of the requests: the password goes first, the code second.
  const [signInRequest, codeRequest] = requests.filter(({ url }) => url.includes('v1/auth'));
  expect(await signInRequest.json()).toMatchObject({ smsretriverhashcode: 'hash' });
  // The leading zero must survive, so the code has to travel as text and not as a number.
  expect(await codeRequest.json()).toMatchObject({ otp_code: '0417' });
});
