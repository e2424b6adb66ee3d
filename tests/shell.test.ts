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

interface Launch {
  signedIn: boolean;
  /** What else earlier use left on the phone. */
  stored: Record<string, unknown>;
  opens: string;
}

async function launch(page: Page, school: LocalSchool, { signedIn, stored, opens }: Launch) {
  await page.addInitScript((values) => {
    for (const [key, value] of Object.entries(values))
      localStorage.setItem(`store.${key}`, JSON.stringify(value));
  }, stored);
  await (signedIn ? openSignedIn(page, school, 'teacher') : page.goto('/'));
  await expect.poll(() => address(page)).toBe(opens);
}

const launches = [
  { signedIn: false, stored: {}, opens: '/tutorial' },
  { signedIn: true, stored: {}, opens: '/tabs/home' },
  { signedIn: true, stored: { is_first_launch: true }, opens: '/tutorial' },
  { signedIn: true, stored: { passwordResetRequired: 1 }, opens: '/change-password' },
];
test.for(launches)(
  'a launch (signed in: $signedIn, $stored) opens $opens',
  (one, { page, school }) => launch(page, school, one),
);

describe('in a build for many schools', () => {
  test.override({ build: 'local-group' });

  const schools = { 101: { current_school: 'riverside' } };
  const launches = [
    { signedIn: false, stored: { accesstoken: 'x', schools }, opens: '/walkthrough' },
    { signedIn: true, stored: { is_first_launch: true }, opens: '/tabs/home' },
    { signedIn: false, stored: { schools, is_first_launch: true }, opens: '/schools-list' },
    { signedIn: false, stored: { schools: {}, is_first_launch: true }, opens: '/school-login' },
  ];
  test.for(launches)(
    'a launch (signed in: $signedIn, $stored) opens $opens',
    (one, { page, school }) => launch(page, school, one),
  );

  test('the slides lead to the search for a school', async ({ page }) => {
    await page.goto('/');
    await page.getByRole('button', { name: 'OK' }).click();
    await page.getByRole('button', { name: 'Skip' }).click();
    await page.getByRole('button', { name: 'Get Started' }).click();
    await expect.poll(() => address(page)).toBe('/school-search');
  });
});

test('a reload stays on its page, an unknown address leads home', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/tabs/events');
  await page.getByRole('heading', { name: 'Events' }).waitFor();
  await page.goto('/nowhere');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});

test('a page that cannot be drawn after a reload leaves its place to the tabs', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('TypeError');
  await page.addInitScript(() => history.replaceState({ images: [null] }, ''));
  await openSignedIn(page, school, 'teacher', '/lightbox-image');
  await page.getByRole('link', { name: 'Gradebook' }).click();
  await expect.poll(() => address(page)).toBe('/gradebook');
});

test('a dead server keeps nobody from his tabs, nor from another try to sign in', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'schools/details', status: 0 });
  await page.goto('/');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();

  school.faults.hold('local/');
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('a user whom the server no longer knows can sign in anew', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('403 (Forbidden)');
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('heading', { name: 'Tomas Berg' }).waitFor();
  school.schools[0].accounts.forEach((account) => (account.access_token = 'another'));
  await page.reload();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).click();
  await expect.poll(() => address(page)).toBe('/login-email');
});

test('a user whom his home refuses is not sent to and fro', async ({ page, school, requests }) => {
  school.faults.add({ path: 'employees/dashboard', status: 403, times: 100 });
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
  expect(requests.filter(({ url }) => url.includes('employees/dashboard'))).toHaveLength(2);
});

test('a closed school says so instead of offering to sign in, until it is open again', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'schools/details', status: 403 });
  await openSignedOut(page);
  await page.getByText('This institution is currently not available').waitFor();
  const signIn = page.getByRole('button', { name: 'SIGN IN' });
  await expect.poll(() => signIn.count()).toBe(0);
  await page.getByRole('button', { name: 'Try again' }).click();
  await signIn.waitFor();
});

test('a lost connection covers the page and gives it back', async ({ page, school }) => {
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/tabs/events');
  await expect.poll(() => phone.calls('Network.getStatus')).toHaveLength(1);
  await phone.emit('Network.networkStatusChange', { connected: false });
  await page.getByText('No Internet Connection').waitFor();
  await phone.emit('Network.networkStatusChange', { connected: true });
  await expect.poll(() => address(page)).toBe('/tabs/events');
});

test('a launch without a connection waits for it above the first screen', async ({ page }) => {
  const phone = await installOnPhone(page, 'ios', { 'Network.getStatus': { connected: false } });
  await page.goto('/');
  await page.getByText('No Internet Connection').waitFor();
  await phone.emit('Network.networkStatusChange', { connected: true });
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
});

test('a screen reader goes along to each page', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.locator('ion-menu').waitFor({ state: 'attached' });
  await page.getByRole('link', { name: 'Tomas Berg' }).click();
  await page.locator('page-my-profile h1:focus').waitFor();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.locator('page-home h1:focus').waitFor();
});

test('a guardian swaps to the other child, and nothing of the first one stays', async ({
  page,
  school,
}) => {
  school.partnerUsers.clear();
  await openSignedIn(page, school, 'guardian');
  const [first, second] = accountOf(school, 'guardian').students;
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await page.locator('page-account').getByText(first.full_name).waitFor();
  await page.getByRole('tab', { name: 'Home' }).click();

  // The other tab may still be there for a moment.
  await page.locator('page-home').getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: first.full_name }).click();
  await page.getByRole('button', { name: 'SWAP PROFILE' }).click();
  await page.getByRole('heading', { name: second.full_name }).waitFor();
  await expect.poll(() => page.getByText(first.full_name).count()).toBe(0);
});

test('a page chosen twice in the menu is still there to come back to', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  for (const from of ['page-home', 'page-my-institution']) {
    await page.locator(from).getByRole('button', { name: 'menu' }).click();
    await page.getByRole('navigation').getByText('Riverside School').click();
    await page.waitForURL('**/my-institution');
  }
  await page.getByText('Our house rules').click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.waitForURL('**/my-institution');
});

test('two quick steps back show the page that they lead to', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Notifications 3' }).click();
  const row = page.getByText('riverside.example/news').first();
  await row.waitFor();
  // The kit ends a page change in another order while something else is being drawn.
  await page
    .locator('ion-tab-bar')
    .evaluate((bar) => void setInterval(() => bar.setAttribute('color', `${Date.now()}`)));
  await row.click();
  for (const opened of ['/announcements-details', '/notification/3']) {
    await expect.poll(() => address(page)).toBe(opened);
    await page.goBack();
  }
  await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('the dark theme stays until the user wants the light one again', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  const change = async (to: string) => {
    await page.getByRole('button', { name: 'menu' }).click();
    await page.getByText(`${to} Mode`).click();
    await page.reload();
    await page.locator(`body[color-theme=${to.toLowerCase()}]`).waitFor();
  };
  await change('Dark');
  await change('Light');
});

test('signing out leaves the landing page and no way back', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Gallery' }).click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: 'LOG OUT' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'SIGN IN' }).click();
  await expect.poll(() => address(page)).toBe('/login-email');
  await expect.poll(() => page.getByText('Tomas Berg').count()).toBe(0);
  // Past the landing page, to what the browser keeps of the former user.
  await page.evaluate(() => history.go(-2));
  await expect.poll(() => address(page)).toBe('/tutorial');
});

test('the phone’s back button leads home, and from there out of the app', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android');
  const back = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await openSignedIn(page, school, 'teacher');
  await page.waitForFunction(() => document.querySelector('ion-menu'));
  await page.getByRole('link', { name: 'Gallery' }).click();
  await page.waitForURL('**/gallery');
  // A frame on the page has gone from one place to the next.
  await page.evaluate(() => {
    const frame = document.body.appendChild(document.createElement('iframe'));
    frame.contentWindow!.location.hash = 'next';
  });
  await back();
  await expect.poll(() => address(page)).toBe('/tabs/home');
  await page.getByRole('tab', { name: 'Messages' }).click();
  await expect.poll(() => address(page)).toBe('/tabs/messages');
  await back();
  await expect.poll(() => address(page)).toBe('/tabs/home');
  await back();
  await page.getByRole('button', { name: 'Exit' }).click();
  await expect.poll(() => phone.calls('App.exitApp')).toHaveLength(1);
});

test('a newer version can be put off three times', async ({ page, school }) => {
  const phone = await installOnPhone(page, 'android', {
    'AppUpdate.getAppUpdateInfo': { updateAvailability: 2 },
  });
  const offer = page.getByText('is available on Playstore');
  await openSignedIn(page, school, 'teacher');
  for (const left of ['2 more times', 'one more time', undefined]) {
    await offer.waitFor();
    await page.getByRole('button', { name: 'Cancel' }).click();
    if (left) await toast(page, `You can cancel update only ${left}`);
    await offer.waitFor({ state: 'hidden' });
    await page.reload();
  }
  await page.getByRole('button', { name: 'Cancel', disabled: true }).waitFor();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect.poll(() => phone.calls('AppUpdate.performImmediateUpdate')).toHaveLength(1);
});
