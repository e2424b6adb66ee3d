import { address, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { toast } from './screen.ts';

const PREFERENCES = 'user_settings/notification_preferences';

test('the app sends the chosen preferences, and asks before leaving only after a change', async ({
  page,
  school,
  requests,
}) => {
  await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Gradebook' }).waitFor();
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.locator('ion-menu .school').click();
  await page.locator('page-my-institution').getByRole('button', { name: 'Menu' }).click();
  await page.locator('ion-menu').getByText('Events').click();
  await page.locator('page-events').getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Notification Settings').click();

  await page.getByText('Get instant notifications').waitFor();
  // Stored as 21:00 and 5:30 UTC.
  await page.getByText('Notifications will be turned off from 11:00 pm to 07:30 am').waitFor();
  await page.getByText('Start Time').click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('switch', { name: 'Attendance' }).click();

  // The test is faster than a user, so wait until the page has handled the change.
  await page.locator('page-header.unsaved').waitFor();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await page.getByRole('button', { name: 'Cancel' }).click();
  school.faults.add({
    path: PREFERENCES,
    method: 'POST',
    status: 422,
    body: { error: 'Not now.' },
  });
  await page.getByRole('button', { name: 'UPDATE' }).click();
  await toast(page, 'Not now.');
  const reply = school.faults.hold(PREFERENCES, { method: 'POST' });
  // The open toast doesn't block the button.
  await page.getByRole('button', { name: 'UPDATE' }).click();
  await reply.arrived;
  // The loader may already cover the switch.
  await page.getByRole('switch', { name: 'Gallery' }).dispatchEvent('click');
  reply.release();
  await toast(page, 'Settings updated.');
  expect(await requests.findLast(({ method }) => method === 'POST')!.json()).toMatchObject({
    notification_enabled: true,
    dnd_start_time: 'Tue Oct 05 2021 23:00:00 GMT+0200 (Central European Summer Time)',
    feature_settings: { attendance: true, news: true, gallery: false },
  });
  // The request didn't contain the last change.
  expect(await page.locator('page-header.unsaved').count()).toBe(1);
  await page.getByRole('button', { name: 'UPDATE' }).click();
  await page.locator('page-header.unsaved').waitFor({ state: 'detached' });

  // During a save, the user leaves and opens the settings again.
  const gallery = page.getByRole('switch', { name: 'Gallery' });
  await gallery.click();
  const lateReply = school.faults.hold(PREFERENCES, { method: 'POST' });
  await page.getByRole('button', { name: 'UPDATE' }).click();
  await lateReply.arrived;
  // The loader may already cover the button.
  await page.getByRole('button', { name: 'Back' }).dispatchEvent('click');
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect.poll(() => address(page)).toBe('/tabs/events');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Notification Settings').click();
  await page.locator('page-notification-preference').waitFor();
  lateReply.release();
  await expect.poll(() => gallery.isChecked()).toBe(false);
});

test('the app sends nothing while a required time is missing', async ({
  page,
  school,
  requests,
}) => {
  const schema = {
    dnd_enabled: { type: 'boolean' },
    dnd_start_time: { type: 'time', parent: 'dnd_enabled' },
    dnd_end_time: { type: 'time', parent: 'dnd_enabled' },
    feature_settings: {
      type: 'hash',
      items: Object.fromEntries(
        Array.from('ABCDEFGHIJKLMNOP', (label) => [label, { type: 'boolean', label }]),
      ),
    },
  };
  school.faults.add({ path: PREFERENCES, status: 403, body: { error: 'Come back later.' } });
  school.faults.add({ path: PREFERENCES, status: 200, body: { success: true, schema } });
  await openSignedIn(page, school, 'teacher', '/notificationSetting');
  await toast(page, 'Come back later.');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('switch', { name: 'P', exact: true }).click();
  const top = async () => (await page.getByText('Start Time').boundingBox())!.y;
  await expect.poll(top).toBeLessThan(0);
  await page.getByRole('button', { name: 'UPDATE' }).click();
  await expect.poll(() => page.getByText('required').count()).toBe(2);
  await expect.poll(top).toBeGreaterThan(100);

  await page.getByText('Start Time').click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect.poll(() => page.getByText('required').count()).toBe(1);
  expect(
    requests.filter(({ method, url }) => method === 'POST' && url.includes(PREFERENCES)),
  ).toEqual([]);
});

test('an employee can apply for leave from the account page', async ({ page, school }) => {
  school.faults.add({ path: 'employees/overview', status: 0 });
  await openSignedIn(page, school, 'teacher', '/tabs/account');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText(/^\d+ %$/).waitFor();
  await page.getByRole('button', { name: 'APPLY LEAVE' }).click();
  await page.getByRole('button', { name: 'Full day' }).click();
  await expect.poll(() => address(page)).toBe('/apply-leave/full');
});

test('an application for leave stays confirmed, even if the account page fails to reload', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/tabs/account');
  await page.getByRole('button', { name: 'APPLY LEAVE' }).click();
  await page.getByRole('button', { name: 'Full day' }).click();
  const send = page.locator('page-apply-leave send-button').getByRole('button');
  await expect.poll(() => send.isEnabled()).toBe(true);
  // The employee takes ten minutes over the form, so the account page reloads afterwards.
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 10 * 60 * 1000;
  });
  school.faults.add({ path: 'employees/overview', status: 500 });
  await send.click();
  await page.locator('page-account').getByText('This could not be updated.').waitFor();
  const toasts = await page
    .locator('ion-toast')
    .evaluateAll((all: (HTMLElement & { message: string })[]) => all.map(({ message }) => message));
  expect(toasts).toEqual(['Applied succesfully']);
});

test('a student has no leave, and the app does not request it', async ({
  page,
  school,
  requests,
}) => {
  await openSignedIn(page, school, 'student', '/tabs/account');
  await page.locator('page-account').getByText('Student : Grade').waitFor();
  await expect.poll(() => page.getByText('My Leave').count()).toBe(0);
  expect(requests.filter(({ url }) => url.includes('overview'))).toEqual([]);
});

test('a profile shows the stored data until the reply arrives', async ({ page, school }) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const reply = school.faults.hold('employees/me.json', { status: 0 });
  await openSignedIn(page, school, 'teacher', '/my-profile');
  await reply.arrived;
  await page.getByText('Senior teacher').first().waitFor();
  // An empty section would mean that the school has no phone number.
  await expect.poll(() => page.getByRole('heading', { name: 'Contact' }).count()).toBe(0);
  reply.release();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Marital status').waitFor();

  // A long e-mail address doesn't push its button off the page.
  const button = await page.getByRole('button', { name: 'Copy' }).last().boundingBox();
  expect(button!.x + button!.width).toBeLessThan(page.viewportSize()!.width);
  await page.getByRole('button', { name: 'Copy' }).first().click();
  await toast(page, 'Copied');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toMatch(/^\+44/);
});

test('the school page shows the address, and opens the pages that the school wrote', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'student', '/my-institution');
  await page.getByText('12 River Road').waitFor();
  await page.getByText('Our house rules').click();
  await page.getByText('Greet each other').waitFor();
  await page.getByRole('link', { name: 'https://riverside.example/rules' }).click();
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://riverside.example/rules' }]);
});

test('the school page works for a school that only sends its name', async ({ page, school }) => {
  const body = { school_details: { school_name: 'Hill School' } };
  school.faults.add({ path: 'schools/details', status: 200, body });
  await openSignedIn(page, school, 'student', '/my-institution');
  await page.getByRole('heading', { name: 'Hill School' }).waitFor();
  await page.getByText('Powered By').waitFor();
});

test('a refused school page closes and shows the reason', async ({ page, school }) => {
  await openSignedIn(page, school, 'student', '/my-institution');
  const refusal = school.faults.hold('connect_app_pages/1', { status: 403 });
  await page.getByText('Our house rules').click();
  await expect.poll(() => address(page)).toBe('/static-page/1');
  refusal.release();
  await toast(page, 'This page is not available to you.');
  await expect.poll(() => address(page)).toBe('/my-institution');
});
