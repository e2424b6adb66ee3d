/*
 * Checks signing in with a password and what the app keeps in localStorage afterwards, along with
 * passwords that the user changes or must change. The tests work through the visible page and then
 * compare the stored values with the account on the local school. To act while a request is under
 * way, a test calls school.faults.hold first, triggers the request, awaits arrived and finally
 * calls release. Because the app writes its store asynchronously, stored values are mostly polled
 * instead of read once.
 */
import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { PASSWORD } from '../local-school/records/schools.ts';
import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { openForm, signIn } from './sign-in.ts';
import { toast } from './screen.ts';

/**
 * Reads one value of the app's store, which has the prefix "store." and holds JSON. A missing key
 * gives null, just like a stored null.
 */
const stored = (page: Page, key: string) =>
  page.evaluate(
    (name) => JSON.parse(localStorage.getItem(`store.${name}`) ?? 'null') as unknown,
    key,
  );

/** The keys that the phone has stored for a signed-in user. */
const signedInState = (page: Page) =>
  page.evaluate(() =>
    ['accesstoken', 'userrole', 'userid', 'user'].filter((key) => `store.${key}` in localStorage),
  );

const home = (page: Page) => page.getByRole('heading', { name: 'Dashboard' });

describe('signing in with a password', () => {
  // With test.for, the case comes as the first argument and the fixtures as the second.
  test.for([
    { username: 'admin', sees: 'Employee :' },
    { username: 'teacher', sees: 'Employee :' },
    { username: 'student', sees: 'Student :' },
    { username: 'guardian', sees: 'Student :' },
  ])('opens the dashboard of $username', async ({ username, sees }, { page, school }) => {
    await openForm(page);
    await signIn(page, username, PASSWORD);
    await home(page).waitFor();
    // A locator that matches several elements makes waitFor fail, so hidden copies of the text are
    // left out.
    await page.getByText(sees).filter({ visible: true }).waitFor();

    const { access_token, students } = accountOf(school, username);
    // For users with students, the stored token also names the selected one: token abc and first
    // student 7 give "abc;student_id=7". For users without students it is the bare token.
    const suffix = students.length ? `;student_id=${students[0].id}` : '';
    await expect.poll(() => stored(page, 'accesstoken')).toBe(access_token + suffix);
  });

  test('stores nothing after a failed attempt, and lets the user try again', async ({
    page,
    school,
  }) => {
    await openForm(page);
    // Enter in the empty user name moves the focus to the password, and Enter there sends the
    // empty form. The :focus selector proves the first step.
    await page.getByLabel('Username').press('Enter');
    await page.locator('input[type=password]:focus').press('Enter');
    await toast(page, 'Please enter the login credentials');
    await page.getByText('Username is required').waitFor();

    // All attempts from here on use the same open form, so each failure must leave it ready for
    // the next one.
    await signIn(page, 'teacher', 'wrong');
    await toast(page, 'The user name or the password is wrong.');
    // The UI kit shows fields with this class in green.
    expect(await page.locator('ion-input.ion-valid').count()).toBe(0);

    await signIn(page, 'former', PASSWORD);
    await toast(page, 'This account is closed.');

    // This fault must apply to one request only, as the attempts after it reach the school again.
    school.faults.add({ path: 'login_with_password', status: 500 });
    await signIn(page, 'teacher', PASSWORD);
    await toast(page, 'Something went wrong.');

    // The password is right here, but a guardian without children has no profile to open. The app
    // must treat this as a failed login and must not keep the token it has just received.
    accountOf(school, 'guardian').students = [];
    await signIn(page, 'guardian', PASSWORD);
    await page.getByText('Login failed').waitFor();
    await expect.poll(() => signedInState(page)).toEqual([]);

    await signIn(page, 'teacher', PASSWORD);
    await home(page).waitFor();
  });

  test('sends only one request if the user presses Enter again', async ({
    page,
    school,
    requests,
  }) => {
    await openForm(page);
    // The hold has to be set before the form is sent. Between arrived and release the first
    // request is surely still open, which is when the second Enter must do nothing.
    const reply = school.faults.hold('login_with_password');
    await signIn(page, 'teacher', PASSWORD);
    await reply.arrived;
    await page.keyboard.press('Enter');
    reply.release();
    await home(page).waitFor();
    expect(requests.filter(({ url }) => url.includes('login_with_password'))).toHaveLength(1);
  });
});

test('treats users with an unknown role as employees', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/tabs/account');
  // The inner quotes make the value valid JSON, as the store expects. The reload makes the app
  // start with the unknown role.
  await page.evaluate(() => localStorage.setItem('store.userrole', '"principal"'));
  await page.reload();
  await page.getByText('Leaves Taken').waitFor();
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.getByRole('link', { name: 'Assignments Logs' }).waitFor();
  // The app shows the pages for employees but must not overwrite the role it doesn't know.
  await expect.poll(() => stored(page, 'userrole')).toBe('principal');
});

test('keeps a store that can’t be read until the user signs in again', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('The phone refuses its store');
  await page.clock.install();
  // An init script runs before the page's own scripts, so the app's very first read of the store
  // already fails.
  await page.addInitScript(() => {
    const { getItem } = Storage.prototype;
    Storage.prototype.getItem = function (key) {
      // Other keys stay readable. The lock ends as soon as window has the property "unlocked",
      // which a reload would remove again.
      if (key.startsWith('store.') && !('unlocked' in window)) throw new Error('locked');
      // The native method needs the storage object as its receiver, hence the call with this.
      return getItem.call(this, key);
    };
  });
  await openSignedIn(page, school, 'teacher');
  // The app offers to sign in again only after some time, so the test advances the clock by three
  // seconds instead of waiting.
  await page.clock.runFor(3000);
  await page.getByRole('button', { name: 'Sign in again' }).click();
  // Only reading is unlocked here, so that the test can look at the store itself. The cancelled
  // question and the opened form must both have left the old role in place.
  await page.evaluate(() => Object.assign(window, { unlocked: true }));
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByLabel('Username').waitFor();
  await expect.poll(() => stored(page, 'userrole')).toBe('employee');

  await signIn(page, 'guardian', PASSWORD);
  await home(page).waitFor();
  // A successful sign-in is what finally replaces the old values: employee becomes guardian.
  await expect.poll(() => stored(page, 'userrole')).toBe('guardian');
});

test('hides the footer while the keyboard is open', async ({ page }) => {
  const phone = await installOnPhone(page, 'ios');
  await openForm(page);
  const contact = page.getByText('Contact your admin');
  await contact.waitFor();
  await phone.emit('Keyboard.keyboardWillShow');
  await contact.waitFor({ state: 'hidden' });
  await phone.emit('Keyboard.keyboardDidHide');
  await contact.waitFor();
  const scrolling = () => phone.calls('Keyboard.setScroll');
  // Showing the keyboard turns scrolling off and hiding it turns scrolling on again. The exact
  // list also rules out repeated calls.
  await expect.poll(scrolling).toEqual([{ isDisabled: true }, { isDisabled: false }]);
});

describe('in a demo build', () => {
  // The setting applies to the tests in this block alone.
  test.override({ settings: { DEMO_MODE: true } });

  test('signs in with one tap', async ({ page }) => {
    await openForm(page);
    await page.getByRole('button', { name: 'Parent' }).click();
    await home(page).waitFor();
    await expect.poll(() => stored(page, 'userrole')).toBe('guardian');
  });
});

describe('a new password that the server demands', () => {
  test('is needed before the app opens, even after a lost connection', async ({ page }) => {
    const phone = await installOnPhone(page, 'android');
    await openForm(page);
    await signIn(page, 'newcomer', PASSWORD);
    const field = page.getByRole('textbox', { name: 'New password' });
    const change = page.getByRole('button', { name: 'Change password' });
    // Three characters are one too few, and abcd further down is exactly long enough. The message
    // is expected once the field has lost the focus.
    await field.fill('abc');
    await field.blur();
    await page.getByText('The password must be 4 characters or longer').waitFor();
    await expect.poll(() => change.isDisabled()).toBe(true);

    // The app must have asked for the network status before the test reports a change, or the
    // event could come before anything listens for it.
    await expect.poll(() => phone.calls('Network.getStatus')).not.toHaveLength(0);
    await phone.emit('Network.networkStatusChange', { connected: false });
    await page.getByText('No Internet Connection').waitFor();
    await phone.emit('Network.networkStatusChange', { connected: true });
    // Filling in the field again also shows that the app has returned to this page after the
    // interruption, not to the dashboard.
    await field.fill('abcd');
    await change.click();
    await home(page).waitFor();
  });

  // Both ways out must have the same effect, so each case brings its own function for leaving.
  test.for([
    { way: 'with the button', leave: (page: Page) => page.getByText('Cancel').click() },
    { way: 'with the browser’s back button', leave: (page: Page) => page.goBack() },
  ])(
    'is still needed after a restart, and leaving the page $way signs the user out',
    async ({ leave }, { page }) => {
      await openForm(page);
      await signIn(page, 'newcomer', PASSWORD);
      const heading = page.getByRole('heading', { name: 'Change password' });
      await heading.waitFor();
      // The demand must outlast the running app: after the reload the user has to land on the same
      // page, although a token is stored.
      await page.reload();
      await heading.waitFor();

      // The wait is set up before leaving, because leaving triggers the request that withdraws the
      // token.
      const signOutReply = page.waitForResponse('**/app_tokens/*');
      await leave(page);
      await signOutReply;
      await expect.poll(() => stored(page, 'accesstoken')).toBeNull();
      await page.getByRole('button', { name: 'Sign in' }).click();
      await page.getByLabel('Username').waitFor();
    },
  );
});

describe('a change of password', () => {
  test('leads back to the previous page', async ({ page, school }) => {
    await openSignedIn(page, school, 'teacher', '/tabs/events');
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByText('Change password').click();
    await page.getByRole('button', { name: 'Back' }).click();
    await page.waitForURL('**/tabs/events');
  });

  test('replaces the old token even if the user leaves the page', async ({ page, school }) => {
    await installOnPhone(page, 'android');
    await openSignedIn(page, school, 'teacher', '/tabs/events');
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByText('Change password').click();
    await page.getByRole('textbox', { name: 'Current password' }).fill(PASSWORD);
    await page.getByRole('textbox', { name: 'New password' }).fill('better');
    // Holding the reply gives the user time to leave while the server is still working on the new
    // password.
    const reply = school.faults.hold('reset_password');
    await page.getByRole('button', { name: 'Change password' }).click();
    await reply.arrived;
    await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
    await page.getByText('Still being sent. Leave anyway?').waitFor();
    await page.getByRole('button', { name: 'Leave', exact: true }).click();
    // The page must be gone before the reply is released; otherwise the test would not show that
    // the new token is stored without it.
    await page.locator('page-change-password').waitFor({ state: 'detached' });
    reply.release();
    await toast(page, 'Password changed successfully');
    // The token is read after the message, when the school has already issued the new one.
    const { access_token } = accountOf(school, 'teacher');
    await expect.poll(() => stored(page, 'accesstoken')).toBe(access_token);
  });

  test('keeps the chosen child, and replaces the old token everywhere', async ({
    page,
    school,
    requests,
  }) => {
    await openSignedIn(page, school, 'guardian', '/tabs/home');
    const account = accountOf(school, 'guardian');
    const [, secondChild] = account.students;
    await page.getByRole('button', { name: 'Menu' }).click();
    await page
      .getByRole('button', { name: account.students[0].full_name, expanded: false })
      .click();
    // Several children can have such a button; the first one belongs to the second child, as the
    // next check shows.
    await page.getByRole('button', { name: 'Swap profile' }).first().click();
    await expect.poll(() => stored(page, 'userid')).toBe(secondChild.id);

    // Keeps the old text. The account object itself changes with the password, so
    // account.access_token gives the new token further down.
    const oldToken = account.access_token;
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByText('Change password').click();
    await page.getByRole('textbox', { name: 'Current password' }).fill('wrong');
    await page.getByRole('textbox', { name: 'New password' }).fill('better');
    await page.getByRole('button', { name: 'Change password' }).click();
    await toast(page, 'Incorrect password, try again.');

    await page.getByRole('textbox', { name: 'Current password' }).fill(PASSWORD);
    // Empties the shared array in place, so that only requests after the change are counted. The
    // dashboard must load exactly once with the new token.
    requests.length = 0;
    await page.getByRole('button', { name: 'Change password' }).click();
    await page.getByRole('heading', { name: secondChild.full_name }).waitFor();
    await expect
      .poll(() => requests.filter(({ url }) => url.includes('students/dashboard')))
      .toHaveLength(1);
    await expect
      .poll(() => stored(page, 'accesstoken'))
      .toBe(`${account.access_token};student_id=${secondChild.id}`);
    // The whole storage is searched as one text, so a copy of the old token under any key would be
    // found.
    const everything = await page.evaluate(() => JSON.stringify(localStorage));
    expect(everything).not.toContain(oldToken);
  });
});
