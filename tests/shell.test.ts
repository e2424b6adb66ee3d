/*
 * Checks the app around its single pages: where it starts, how it moves back and forth, and what
 * it does when the server, the connection or the sign-in fails. Stored values, faults and the
 * simulated phone are set up before the app loads, because they shape its start. Tests then
 * compare the address or visible texts, mostly by polling, since the app redirects and changes
 * pages asynchronously.
 */
import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import {
  accountOf,
  address,
  expect,
  openSignedIn,
  openSignedOut,
  test,
  type LocalSchool,
} from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { toast } from './screen.ts';

/**
 * One row of the tables below: the state in which the app starts, and the address where it must
 * end up.
 */
interface Launch {
  signedIn: boolean;
  /** Other values that the app has stored before. */
  stored: Record<string, unknown>;
  opens: string;
}

async function launch(page: Page, school: LocalSchool, { signedIn, stored, opens }: Launch) {
  // The function runs in the browser and can't see variables of the test, so the values are passed
  // as an argument. Each is stored as JSON under the prefix "store.": `passwordResetRequired: 1`
  // becomes the text "1" under "store.passwordResetRequired".
  await page.addInitScript((values) => {
    for (const [key, value] of Object.entries(values))
      localStorage.setItem(`store.${key}`, JSON.stringify(value));
  }, stored);
  await (signedIn ? openSignedIn(page, school, 'teacher') : page.goto('/'));
  await expect.poll(() => address(page)).toBe(opens);
}

/**
 * In this build a signed-in user with `is_first_launch` set still gets the landing page. The same
 * state opens the tabs in the build for several schools, so the two tables can't be merged.
 */
const launches = [
  { signedIn: false, stored: {}, opens: '/tutorial' },
  { signedIn: true, stored: {}, opens: '/tabs/home' },
  { signedIn: true, stored: { is_first_launch: true }, opens: '/tutorial' },
  { signedIn: true, stored: { passwordResetRequired: 1 }, opens: '/change-password' },
];
test.for(launches)(
  'starts with $opens (signed in: $signedIn, stored: $stored)',
  (values, { page, school }) => launch(page, school, values),
);

describe('in a build for several schools', () => {
  test.override({ build: 'local-group' });

  const schools = { 101: { current_school: 'riverside' } };
  // Despite its name, `is_first_launch: true` means that the welcome slides are over: without it
  // the first row opens them, even with a token and a school stored. When it is set and nobody is
  // signed in, saved schools lead to the list, and an empty `schools` leads to the login for a
  // school.
  const launches = [
    { signedIn: false, stored: { accesstoken: 'x', schools }, opens: '/walkthrough' },
    { signedIn: true, stored: { is_first_launch: true }, opens: '/tabs/home' },
    { signedIn: false, stored: { schools, is_first_launch: true }, opens: '/schools-list' },
    { signedIn: false, stored: { schools: {}, is_first_launch: true }, opens: '/school-login' },
  ];
  test.for(launches)(
    'starts with $opens (signed in: $signedIn, stored: $stored)',
    (values, { page, school }) => launch(page, school, values),
  );

  test('the welcome slides lead to the school search', async ({ page }) => {
    await page.goto('/');
    // The dialog is still English when the language is chosen, hence "OK". After that, the buttons
    // have Arabic names.
    await page.getByRole('radio', { name: 'العربية' }).click();
    await page.getByRole('button', { name: 'OK' }).click();
    // Only the first slide has this button.
    await page.getByRole('button', { name: 'تخطي' }).click();
    await page.getByRole('button', { name: 'ابدأ الآن' }).click();
    await expect.poll(() => address(page)).toBe('/school-search');
  });
});

test('a reload opens the same page, and an unknown address opens home', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/tabs/events');
  await page.getByRole('heading', { name: 'Events' }).waitFor();
  await page.goto('/nowhere');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});

test('opens the tabs if a page fails after a reload', async ({ page, school, expectedFaults }) => {
  // Announces the error before the page raises it, since it is part of this test.
  expectedFaults.push('TypeError');
  // Browsers keep `history.state` over a reload. The `null` among the images stands for a state
  // that the page can't show.
  await page.addInitScript(() => history.replaceState({ images: [null] }, ''));
  await openSignedIn(page, school, 'teacher', '/lightbox-image');
  await page.getByRole('link', { name: 'Gradebook' }).click();
  await expect.poll(() => address(page)).toBe('/gradebook');
});

test('opens the tabs even if the server doesn’t reply, and offers signed-out users a retry', async ({
  page,
  school,
}) => {
  // The fault applies to one request, as `times` isn't given, so "Try again" gets a normal reply.
  school.faults.add({ path: 'schools/details', status: 0 });
  await page.goto('/');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();

  // Held and never released: the tabs must appear while the app is still waiting.
  school.faults.hold('local/');
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('lets users sign in again if their token is no longer valid', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('403 (Forbidden)');
  await openSignedIn(page, school, 'teacher');
  // Waits for the first dashboard, so that the tokens change only after a sign-in that has worked.
  await page.getByRole('heading', { name: 'Tomas Berg' }).waitFor();
  // Changes the tokens on the server alone. The app still sends the one it has saved, and the
  // server refuses it after the reload.
  school.schools[0].accounts.forEach((account) => (account.access_token = 'another'));
  await page.reload();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).click();
  await expect.poll(() => address(page)).toBe('/login-email');
});

test('signs the user out if the server refuses the dashboard twice', async ({
  page,
  school,
  requests,
}) => {
  // The high number keeps the fault active for every attempt that the app might make. The check
  // for two requests then shows that it tries once more and stops.
  school.faults.add({ path: 'employees/dashboard', status: 403, times: 100 });
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
  expect(requests.filter(({ url }) => url.includes('employees/dashboard'))).toHaveLength(2);
});

test('says that a school is closed, and lets users sign in when it is open again', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'schools/details', status: 403 });
  await openSignedOut(page);
  await page.getByText('This institution is currently not available').waitFor();
  // A locator searches anew at each use, so the same one can prove that the button is missing now
  // and present after the retry.
  const signIn = page.getByRole('button', { name: 'SIGN IN' });
  await expect.poll(() => signIn.count()).toBe(0);
  await page.getByRole('button', { name: 'Try again' }).click();
  await signIn.waitFor();
});

test('covers the page only while there is no connection, and then closes a form that was sent', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/my-leave');
  await page.getByRole('button', { name: 'Apply Leave' }).click();
  await page.getByText('Full day').click();
  await page.getByLabel('Reason').fill('Rest');
  // Holds only the sending of the form. Other requests to this path, such as loading the list,
  // still get their replies.
  const reply = school.faults.hold('/leaves', { method: 'POST' });
  await page.locator('page-apply-leave send-button').getByRole('button').click();
  await reply.arrived;
  // The app must have read the first status before the connection drops. A late answer saying
  // "connected" could otherwise undo the event.
  await expect.poll(() => phone.calls('Network.getStatus')).toHaveLength(1);
  await phone.emit('Network.networkStatusChange', { connected: false });
  await page.getByText('No Internet Connection').waitFor();
  // The reply comes while the cover is showing. The toast must appear, but the address must stay
  // at "/errors" until the connection is back.
  reply.release();
  await toast(page, 'Applied succesfully');
  expect(address(page)).toBe('/errors');
  await phone.emit('Network.networkStatusChange', { connected: true });
  // The page below the form opens, not the form, because the leave has already been sent.
  await expect.poll(() => address(page)).toBe('/my-leave');
});

test('covers the first screen if the app starts without a connection', async ({ page }) => {
  const phone = await installOnPhone(page, 'ios', { 'Network.getStatus': { connected: false } });
  await page.goto('/');
  await page.getByText('No Internet Connection').waitFor();
  await phone.emit('Network.networkStatusChange', { connected: true });
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
});

test('focuses the heading of each page, for screen readers', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.locator('ion-menu').waitFor({ state: 'attached' });
  await page.getByRole('link', { name: 'Tomas Berg' }).click();
  // `h1:focus` matches only while the heading has the focus, so the wait ends when the app has
  // moved it there. The way back is checked too, since that page already existed.
  await page.locator('page-my-profile h1:focus').waitFor();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.locator('page-home h1:focus').waitFor();
});

test('shows no data of the first child after a guardian has changed to the other child', async ({
  page,
  school,
}) => {
  school.partnerUsers.clear();
  await openSignedIn(page, school, 'guardian');
  const [first, second] = accountOf(school, 'guardian').students;
  // Without `exact`, "Me" would also match "Messages" and "Home", because Playwright looks for
  // part of the name and ignores case.
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  // Opens this tab once, so that the app has a page with the first child's data that it must drop
  // later.
  await page.locator('page-account').getByText(first.full_name).waitFor();
  await page.getByRole('tab', { name: 'Home' }).click();

  // The previous tab may still be in the page for a moment.
  await page.locator('page-home').getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: first.full_name }).click();
  await page.getByRole('button', { name: 'SWAP PROFILE' }).click();
  await page.getByRole('heading', { name: second.full_name }).waitFor();
  // `count()` includes hidden elements, so pages that the app keeps in the background must not
  // contain the name either. It is polled because old pages may take a moment to go.
  await expect.poll(() => page.getByText(first.full_name).count()).toBe(0);
});

test('can go back to a page that the user has opened twice from the menu', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher');
  // The second round opens the page from itself, so the address doesn't change. The steps after
  // the loop check that "Back" still finds its way.
  for (const from of ['page-home', 'page-my-institution']) {
    await page.locator(from).getByRole('button', { name: 'menu' }).click();
    await page.getByRole('navigation').getByText('Riverside School').click();
    await page.waitForURL('**/my-institution');
  }
  await page.getByText('Our house rules').click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.waitForURL('**/my-institution');
});

test('shows the right page after two quick steps back', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Notifications 3' }).click();
  const row = page.getByText('riverside.example/news').first();
  await row.waitFor();
  // The UI kit ends page changes in a different order while another part of the screen changes.
  await page
    .locator('ion-tab-bar')
    .evaluate((bar) => void setInterval(() => bar.setAttribute('color', `${Date.now()}`)));
  await row.click();
  // Goes back as soon as the address is right, without waiting for the page change to end. The
  // second step can therefore start during the first, and the "Home" tab must still appear after
  // both.
  for (const opened of ['/announcements-details', '/notification/3']) {
    await expect.poll(() => address(page)).toBe(opened);
    await page.goBack();
  }
  await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('keeps the dark theme until the user chooses the light one', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  const change = async (to: string) => {
    await page.getByRole('button', { name: 'menu' }).click();
    await page.getByText(`${to} Mode`).click();
    // The reload shows that the choice was stored, and not just applied to the open page.
    await page.reload();
    await page.locator(`body[color-theme=${to.toLowerCase()}]`).waitFor();
  };
  await change('Dark');
  await change('Light');
});

test('opens the landing page after signing out, and no page of the previous user', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher');
  // Visits a second page, so that the history holds more than one entry of this user before
  // signing out.
  await page.getByRole('link', { name: 'Gallery' }).click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: 'LOG OUT' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).click();
  await expect.poll(() => address(page)).toBe('/login-email');
  await expect.poll(() => page.getByText('Tomas Berg').count()).toBe(0);
  // Goes back past the landing page, to a page of the previous user.
  await page.evaluate(() => history.go(-2));
  await expect.poll(() => address(page)).toBe('/tutorial');
});

test('the phone’s back button leads home, and closes the app there', async ({ page, school }) => {
  const phone = await installOnPhone(page, 'android');
  // Raises the event that the phone's button causes. Unlike `page.goBack()`, it leaves the
  // decision to the app and doesn't move the browser's history by itself.
  const back = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await openSignedIn(page, school, 'teacher');
  await page.waitForFunction(() => document.querySelector('ion-menu'));
  await page.getByRole('link', { name: 'Gallery' }).click();
  await page.waitForURL('**/gallery');
  // A frame on the page adds an entry to the browser's history.
  await page.evaluate(() => {
    // A step back in the browser's history would now undo only the change in the frame and leave
    // the gallery open. The app has to reach home all the same.
    const frame = document.body.appendChild(document.createElement('iframe'));
    frame.contentWindow!.location.hash = 'next';
  });
  await back();
  await expect.poll(() => address(page)).toBe('/tabs/home');
  await page.getByRole('tab', { name: 'Messages' }).click();
  await expect.poll(() => address(page)).toBe('/tabs/messages');
  // From another tab the button must lead to home first. Only on home does it offer to close the
  // app.
  await back();
  await expect.poll(() => address(page)).toBe('/tabs/home');
  await back();
  await page.getByRole('button', { name: 'Exit' }).click();
  await expect.poll(() => phone.calls('App.exitApp')).toHaveLength(1);
});

test('lets users postpone an update three times', async ({ page, school }) => {
  const phone = await installOnPhone(page, 'android', {
    'AppUpdate.getAppUpdateInfo': { updateAvailability: 2 },
  });
  const offer = page.getByText('is available on Playstore');
  await openSignedIn(page, school, 'teacher');
  // The first "Cancel" leaves two more, the second leaves one, and the third shows no such toast.
  // Each reload starts the app again, so the count has to survive a restart.
  for (const left of ['2 more times', 'one more time', undefined]) {
    await offer.waitFor();
    await page.getByRole('button', { name: 'Cancel' }).click();
    if (left) await toast(page, `You can cancel update only ${left}`);
    await offer.waitFor({ state: 'hidden' });
    await page.reload();
  }
  // This is the fourth offer, after three cancelled ones: "Cancel" is still shown but disabled,
  // and only "Update" is left.
  await page.getByRole('button', { name: 'Cancel', disabled: true }).waitFor();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect.poll(() => phone.calls('AppUpdate.performImmediateUpdate')).toHaveLength(1);
});
