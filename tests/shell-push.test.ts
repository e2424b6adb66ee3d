/*
 * Sends pushes and taps on notifications to the app on a simulated phone, and checks which page
 * opens, what is counted and when the app asks before it discards text. Usually `openPhone`
 * prepares the phone and the clock, signs in, and returns the phone with a `tap` that also moves
 * the clock on. Tests about refused permissions or a tap that starts the app call `installOnPhone`
 * themselves, because they need other answers or an event at launch. The data of a push names a
 * target, and often a record, the users and a school.
 */
import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { mailOf } from '../local-school/records/mail.ts';
import { notify } from '../local-school/records/notifications.ts';
import { accountOf, address, expect, openSignedIn, test, type LocalSchool } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { button, tab } from './screen.ts';

/** Opens the app on a phone that can receive pushes. By default, a teacher is signed in. */
async function openPhone(
  page: Page,
  school: LocalSchool,
  platform: 'android' | 'ios' = 'android',
  accounts: string | string[] = 'teacher',
  path?: string,
) {
  // The phone and the clock must be in place before `openSignedIn` loads the app, so that the app
  // uses them from its first script on.
  const phone = await installOnPhone(page, platform);
  await page.clock.install();
  await openSignedIn(page, school, accounts, path);
  // Waits until the app has asked for its push token, so that no test sends a push while the app
  // is still starting. The count stays at one with two accounts as well.
  await expect.poll(() => phone.calls('FirebaseMessaging.getToken')).toHaveLength(1);
  return {
    ...phone,
    // Taps a push and runs the timers of the next five seconds at once, so that delays in the app
    // cost the test no real time.
    async tap(data: object | string) {
      await phone.tapPush(data);
      await page.clock.runFor(5000);
    },
  };
}

test('opens the page for a tapped push, above the tabs', async ({ page, school }) => {
  const phone = await openPhone(page, school);
  // Opens the side menu on purpose: the pushes below must also close it, which the wait for the
  // hidden "LOG OUT" button checks.
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: 'LOG OUT' }).waitFor();
  // Each row pairs the data of a push with the address that it opens. Data may also arrive as JSON
  // text, as in the row for exam 501. The row for fees comes last, so that the next push starts
  // from the home tab.
  for (const [push, opened] of [
    [{ target: 'transport', route_id: 1 }, '/track'],
    [{ target: 'assignment', assignment_id: 4 }, '/assignment-details'],
    [{ target: 'assignment_answer', assignment_answer_id: 5 }, '/assignment-response-details/5'],
    [{ target: 'online_exam_result' }, '/online-exam'],
    [JSON.stringify({ target: 'online_exam', exam_id: 501 }), '/exam-details/501'],
    [{ target: 'visitor_entry', target_value: 9 }, '/user-details'],
    [{ target: 'fees' }, '/tabs/home'],
  ] as const) {
    await phone.tap(push);
    await expect.poll(() => address(page)).toBe(opened);
  }
  await page.getByRole('button', { name: 'LOG OUT' }).waitFor({ state: 'hidden' });
  await phone.tap({ target: 'gate_pass', target_value: 9 });
  await expect.poll(() => address(page)).toBe('/user-details');
  // One step back must reach the tabs. If the pages of the earlier pushes were still in between,
  // the "Home" tab would not appear.
  await page.goBack();
  await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('tells a guardian that a tapped push may be about another child', async ({ page, school }) => {
  const phone = await openPhone(page, school, 'android', 'guardian');
  // The refusal must be set before the tap, because the opened page requests the assignment right
  // away.
  school.faults.add({ path: 'assignments/4', status: 403 });
  await phone.tap({ target: 'assignment', assignment_id: 4 });
  await page.getByText('It may be about another of your children').waitFor();
});

test('opens tapped news, also while other news is open', async ({ page, school }) => {
  const phone = await openPhone(page, school);
  const user_ids = [String(accountOf(school, 'teacher').user_id)];
  // Both have the same address, and the second news replaces the first.
  for (const target_value of ['1', '2']) {
    // The loop waits for the first heading before it taps again, so that the second news really
    // meets an open one.
    await phone.tap({ target: 'show_news', user_ids, target_value });
    await page.getByRole('heading', { name: `Newsletter ${target_value}` }).waitFor();
  }
});

test('asks before a tapped push closes an unsaved form, and opens news above the form', async ({
  page,
  school,
}) => {
  const phone = await openPhone(page, school);
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Notification Settings').click();
  await page.getByRole('switch', { name: 'Attendance' }).click();
  // The switch above has changed the form, so leaving it for the assignment needs the user's
  // consent. "Cancel" keeps the form open for the second half of the test.
  await phone.tap({ target: 'assignment', assignment_id: 4 });
  await page.getByText('Discard changes ?').waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByText('Discard changes ?').waitFor({ state: 'detached' });

  // News opens above the form, which stays.
  await page.getByText('Start time').click();
  const modal = page.locator('ion-modal');
  // Simulates a modal that refuses to close.
  await modal.evaluate((modal) => Object.assign(modal, { canDismiss: false }));
  await phone.tap({
    target: 'show_news',
    user_ids: [accountOf(school, 'teacher').user_id],
    target_value: 1,
  });
  await page.getByRole('heading', { name: 'Newsletter 1' }).waitFor();
  // Asks for "hidden" rather than "detached": the modal may stay in the page, but must not cover
  // the news.
  await modal.waitFor({ state: 'hidden' });
});

test('tapped news asks before it discards text in a dialog or below other news', async ({
  page,
  school,
}) => {
  const phone = await openPhone(page, school, 'android', 'gate', '/gate-management');
  const user_ids = [String(accountOf(school, 'gate').user_id)];
  const tapNews = (target_value: number) =>
    phone.tap({ target: 'show_news', user_ids, target_value });
  // Waits until the question is gone from the page, because the same text is expected again later.
  // Otherwise the next call could find the old dialog.
  const answer = async (buttonName: string) => {
    await page.getByText('Discard changes ?').waitFor();
    await button(page, buttonName).click();
    await page.getByText('Discard changes ?').waitFor({ state: 'detached' });
  };
  await tab(page, 'User Visit').click();
  await button(page, 'New record').click();
  await page.locator('ion-fab-list').getByText('Parent').click();
  await button(page, 'Add More').click();
  const name = page.locator('page-add-visitor').getByLabel('Name');
  await name.fill('Wei');
  await tapNews(1);
  await answer('Cancel');
  expect(await name.inputValue()).toBe('Wei');
  // "Cancel" must not use up the push: a tap on the same news has to ask again.
  await tapNews(1);
  await answer('Discard');
  await page.getByRole('heading', { name: 'Newsletter 1' }).waitFor();

  // This text belongs to the open news itself. The second news would replace that page, so the app
  // has to ask here too.
  const comment = page.getByPlaceholder('Please enter your comments');
  await comment.fill('Well done');
  await tapNews(2);
  await answer('Cancel');
  expect(await comment.inputValue()).toBe('Well done');
  await tapNews(2);
  await answer('Discard');
  await page.getByRole('heading', { name: 'Newsletter 2' }).waitFor();
});

test('waits with a tapped push while the app asks about unsaved text', async ({ page, school }) => {
  const phone = await openPhone(page, school);
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Notification Settings').click();
  await page.getByRole('switch', { name: 'Attendance' }).click();
  const question = page.getByText('Discard changes ?');
  // After "Cancel" neither tapped push may open. The second round proves this as well, since it
  // needs the "Back" button of the same page with its change still unsaved. After "Discard" the
  // push that was tapped last decides: the assignment, not the exam result.
  for (const [buttonName, opened] of [
    ['Cancel', '/notificationSetting'],
    ['Discard', '/assignment-details'],
  ]) {
    await page
      .locator('page-notification-preference')
      .getByRole('button', { name: 'Back' })
      .click();
    await question.waitFor();
    // Both taps happen while the question is open, and each moves the clock on by five seconds.
    // The waiting pushes must not run out or close the question in that time.
    await phone.tap({ target: 'online_exam_result' });
    await phone.tap({ target: 'assignment', assignment_id: 4 });
    await button(page, buttonName).click();
    await question.waitFor({ state: 'detached' });
    await expect.poll(() => address(page)).toBe(opened);
  }
});

test('ignores a tapped push while the user must choose a new password', async ({
  page,
  school,
}) => {
  // Stored before the app starts, as the text "1", which is the JSON form of the number.
  await page.addInitScript(() => localStorage.setItem('store.passwordResetRequired', '1'));
  const phone = await openPhone(page, school, 'android', 'newcomer');
  await phone.tap({ target: 'fees' });
  // The push for fees would lead to the home page. The password field can be filled only if the
  // app has stayed where it was.
  await page.getByRole('textbox', { name: 'New password' }).fill('better');
  await page.getByRole('button', { name: 'Change password' }).click();
  await page.getByRole('heading', { name: 'Dashboard' }).waitFor();
});

test('counts messages that arrive, and shows all other pushes as notifications', async ({
  page,
  school,
}) => {
  const phone = await openPhone(page, school, 'ios');
  const { user_id } = accountOf(school, 'teacher');
  await phone.receivePush({ target: 'message', user_ids: [99] });
  // An entry of `user_ids` may itself be a list written as text. For a user with the id 12 it is
  // "[7, 12]", and the message counts. The push for user 99 doesn't, so three pushes give a count
  // of two.
  await phone.receivePush({ target: 'message', user_ids: [`[7, ${user_id}]`] });
  await phone.receivePush({ target: 'message', user_ids: [user_id] });
  await page.getByRole('tab', { name: 'Messages 2' }).waitFor();
  // Checked after the tab shows "2", when the app has dealt with the messages. Earlier, an empty
  // list would prove nothing.
  expect(await phone.calls('LocalNotifications.schedule')).toEqual([]);

  await phone.receivePush({ target: 'assignment', assignment_id: 4 });
  // An exact notification would lead the user to Android's settings for alarms.
  await expect
    .poll(() => phone.calls('LocalNotifications.schedule'))
    .toMatchObject([{ notifications: [{ isExactNotification: false }] }]);
  // Taps the phone's own notification, not the push. The data of the push travels in `extra`, and
  // must open the same page.
  await phone.emit('LocalNotifications.localNotificationActionPerformed', {
    notification: { id: 1, title: 'T', extra: { target: 'assignment', assignment_id: 4 } },
  });
  await expect.poll(() => address(page)).toBe('/assignment-details');
  // The tapped push has created new tabs.
  await page.goBack();
  await page.getByRole('tab', { name: 'Messages 2' }).waitFor();
});

test('neither registers the phone nor asks again if the user has refused notifications', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android', {
    'FirebaseMessaging.checkPermissions': { receive: 'denied' },
    'LocalNotifications.checkPermissions': { display: 'denied' },
  });
  // `openPhone` can't be used here: it waits for a request for the push token, which must not
  // happen in this test.
  await openSignedIn(page, school, 'teacher');
  await phone.receivePush({ target: 'fees' });
  // Shows that the push has got as far as the check of permissions. Only then do the two empty
  // lists below mean that the app has held back.
  await expect.poll(() => phone.calls('LocalNotifications.checkPermissions')).toHaveLength(1);
  expect(await phone.calls('LocalNotifications.schedule')).toEqual([]);
  expect(await phone.calls('FirebaseMessaging.getToken')).toEqual([]);
});

test('opens a page only once if Android repeats the tap that has started the app', async ({
  page,
  school,
  requests,
}) => {
  const phone = await installOnPhone(
    page,
    'android',
    {},
    {
      event: 'FirebaseMessaging.notificationActionPerformed',
      data: { notification: { id: '0:1', data: { target: 'assignment', assignment_id: 4 } } },
    },
  );
  await page.clock.install();
  await openSignedIn(page, school, 'teacher');
  // Opens a page with a further push. Once that page shows, an earlier tap has had its chance to
  // act, so the requests can be counted.
  const openNext = async (target: string, opened: string) => {
    await phone.tapPush({ target });
    await page.clock.runFor(5000);
    await expect.poll(() => address(page)).toBe(opened);
  };
  await openNext('online_exam_result', '/online-exam');
  // Counts requests instead of reading the address, because the next push has already replaced the
  // assignment's address.
  const requestCount = () => requests.filter(({ url }) => url.includes('assignments/4')).length;
  const before = requestCount();
  expect(before).toBeGreaterThan(0);
  // Loads the app anew. The phone then delivers the launch tap a second time, and the number of
  // requests must stay as it was.
  await page.goto('/');
  await openNext('online_exam_result', '/online-exam');
  expect(requestCount()).toBe(before);
});

test('opens the file after a tap on a download notification, also if the tap has started the app', async ({
  page,
  school,
}) => {
  // Both notifications have the id 7 and differ in `stamp` and file. An app that recognised
  // repeated taps by the id alone would not open the second file.
  const tapOn = (file: string) => ({
    notification: { id: 7, stamp: file, extra: { file, mimeType: 'application/pdf' } },
  });
  const event = 'LocalNotifications.localNotificationActionPerformed';
  const phone = await installOnPhone(page, 'android', {}, { event, data: tapOn('first.pdf') });
  const opened = async () =>
    (await phone.calls('FileOpener.open')).map((call) => (call as { filePath: string }).filePath);
  await openSignedIn(page, school, 'teacher');
  await expect.poll(opened).toEqual(['first.pdf']);
  await page.goto('/');
  await phone.emit(event, tapOn('second.pdf'));
  // The list has one entry because the calls start afresh with the new page. If the launch tap
  // were handled again, "first.pdf" would be in it too.
  await expect.poll(opened).toEqual(['second.pdf']);
});

test('counts new messages, except those in the open chat', async ({ page, school }) => {
  const phone = await openPhone(page, school);
  await page.getByRole('tab', { name: 'Messages' }).click();
  await page.getByText('Ruth Okafor').click();
  await page.getByText('Here it is').waitFor();
  // When the user leaves the list, the number of unread messages becomes zero. The push must come later.
  await page.locator('page-messages.ion-page-hidden').waitFor({ state: 'attached' });
  const { messages } = mailOf(school.schools[0]).conversations[0];
  // Adds the message to the server's own conversation, so that the open chat finds it when the
  // push makes it load again. The copy keeps the sender and other fields of the last message.
  messages.push({ ...messages.at(-1)!, body: 'One more thing', attachments: [] });
  const push = { target: 'message', user_ids: [accountOf(school, 'teacher').user_id] };
  await phone.receivePush(push);
  await page.getByText('One more thing').waitFor();
  // The open chat has no new message now, so this push is about another chat.
  await phone.receivePush(push);
  await phone.tap({ target: 'fees' });
  // Two pushes arrived, but the first one's message appeared in the open chat. Only the second
  // counts, hence "1".
  await page.getByRole('tab', { name: 'Messages 1' }).waitFor();
});

test('reloads the home page if it is already open when a push is tapped', async ({
  page,
  school,
}) => {
  const phone = await openPhone(page, school);
  const { employee } = accountOf(school, 'teacher');
  const bell = (count: number) => page.getByRole('link', { name: `Notifications ${count}` });
  await bell(3).waitFor();
  // Changes the data on the server without telling the app. The bell can go from 3 to 4 only if
  // the home page loads again, although its address stays the same.
  notify(school.schools[0], [employee!], { initiator: 'Fees', content: 'are due' });
  await phone.tap({ target: 'fees' });
  await bell(4).waitFor();
});

describe('on a phone with two schools', () => {
  test.override({ build: 'local-group' });

  test('switches to the school of a tapped push', async ({ page, school, requests }) => {
    const [, hilltop] = school.schools;
    const phone = await openPhone(page, school, 'android', ['teacher', 'teacher@hilltop']);
    const { user_id } = accountOf(school, 'teacher@hilltop');
    // Requests for pictures have no school.
    const lastSchool = () =>
      requests.map(({ headers }) => headers.get('X-Client')).findLast((client) => client);
    // A message for the school that isn't open appears as a notification.
    await phone.receivePush({ target: 'message', school_id: hilltop.id, user_ids: [user_id] });
    await expect.poll(() => phone.calls('LocalNotifications.schedule')).toHaveLength(1);

    // This school is not saved on the phone.
    await page.getByRole('tab', { name: 'Messages' }).click();
    // Leaves the home tab first, so that the return to it shows that the push for the unknown
    // school was handled.
    await page.waitForURL('**/tabs/messages');
    await phone.tap({ target: 'assignment', school_id: 999, assignment_id: 4 });
    await page.waitForURL('**/tabs/home');
    await expect.poll(lastSchool).toBe('identity=riverside;');

    // The id of the school comes as text here, and must still match the saved school.
    await phone.tap({ target: 'assignment', school_id: String(hilltop.id), assignment_id: 4 });
    await expect.poll(() => address(page)).toBe('/assignment-details');
    await page.goBack();
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    await expect.poll(lastSchool).toBe('identity=hilltop;');
  });

  test('opens no page of a school if the user has signed out there', async ({ page, school }) => {
    const [riverside, hilltop] = school.schools;
    const phone = await openPhone(page, school, 'android', ['teacher', 'teacher@hilltop']);
    await page.getByRole('button', { name: 'menu' }).click();
    await page.getByRole('button', { name: 'LOG OUT' }).click();
    await page.getByRole('button', { name: 'Cancel' }).click();
    // The order matters, as each push starts from where the one before has led. An unknown school
    // opens the list, hilltop opens its tabs because the user is still signed in there, and
    // riverside opens only its landing page.
    for (const [school_id, opened] of [
      [999, '/schools-list'],
      [hilltop.id, '/tabs/home'],
      [riverside.id, '/tutorial'],
    ] as const) {
      await phone.tap({ target: 'fees', school_id });
      await expect.poll(() => address(page)).toBe(opened);
    }
    await expect.poll(() => page.getByText('Logged out').count()).toBe(0);
    await page.getByRole('button', { name: 'Back' }).click();
    await expect.poll(() => address(page)).toBe('/schools-list');
  });
});
