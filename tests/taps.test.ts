/*
 * Checks how the app handles taps, the Enter key and the phone's back button at awkward moments:
 * twice in a row, during a page transition or while a reply is outstanding. Raw mouse clicks and
 * tapTwice imitate impatient users, and a "backbutton" event on the document imitates the Android
 * button. Replies held with school.faults.hold stay open until release, so the test decides what
 * happens before the server answers. The address or the presence of a page element then shows
 * where the user has ended up.
 */
import { address, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { button, tab, tapTwice } from './screen.ts';
import { openForm, signIn } from './sign-in.ts';

test('goes back only one page after two taps on a slow phone', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/announcements');
  await page.locator('page-announcements ion-card').first().click();
  const details = page.locator('page-announcements-details');
  const back = details.getByRole('button', { name: 'Back' });
  await details.getByRole('textbox').waitFor();
  // A trial click waits until the button could be clicked, but doesn't click. This way the page
  // has stopped moving before its position is measured.
  await back.click({ trial: true });

  const phone = await page.context().newCDPSession(page);
  // Makes the processor 15 times slower, so that the second tap arrives while the first is still
  // being handled.
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 15 });
  const { x, y, width, height } = (await back.boundingBox())!;
  // Mouse clicks at coordinates skip the checks of a locator click, which would wait for the
  // button to be ready. A box at x 10 with width 40 is hit at 30.
  const tap = () => page.mouse.click(x + width / 2, y + height / 2);
  // Users don't wait for a slow phone before they tap again.
  await Promise.all([tap(), tap()]);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await details.waitFor({ state: 'detached' });
  // After going back two pages, the list would no longer be there and this click would fail.
  await page.locator('page-announcements ion-card').first().click();
  await details.getByRole('textbox').waitFor();
});

test('ignores the second of two taps if the first one has opened or closed something', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/assignments');
  const row = page.locator('page-assignments ion-item-sliding').first();
  // A new row ignores this until it has found its options.
  const slide = () =>
    row.evaluate((item) => (item as unknown as { open(side: string): Promise<void> }).open('end'));
  // Every poll opens the row again, because a call that came too early has no effect and is not
  // repeated by the row.
  await expect.poll(() => slide().then(() => button(row, 'Delete').isVisible())).toBe(true);
  await button(row, 'Delete').click();
  // Behind the dialog is another assignment. The second tap must not open it.
  await tapTwice(button(page, 'OK'));
  // The address is read only once below, so the test first waits until the app has stopped holding
  // back taps.
  await page.locator('.taps-held').waitFor({ state: 'detached' });
  expect(address(page)).toBe('/assignments');

  await page.goto('/tabs/messages');
  await tab(page, 'BROADCASTS').click();
  // If the second tap closed the choice that the first one opened, there would be no Students
  // button to click.
  await tapTwice(button(page, 'New Broadcast'));
  await button(page, 'Students').click();
  await page.waitForURL('**/new_broadcast');
});

test('the phone’s back button closes a page that is still coming in, and not the page below', async ({
  page,
  school,
}) => {
  await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/announcements');
  const details = page.locator('page-announcements-details');
  await page.locator('page-announcements ion-card').first().click();
  // A visible heading is enough here. Waiting for the transition to end would miss the moment that
  // this test is about.
  await details.getByRole('heading').first().waitFor();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await details.waitFor({ state: 'detached' });
  expect(address(page)).toBe('/announcements');
});

test('the phone’s back button ends the full screen of a film, and not its page', async ({
  page,
  school,
}) => {
  await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/announcements');
  await page.locator('page-announcements ion-card').first().waitFor();
  // The page element itself goes to full screen in place of a film, since the back button only has
  // to deal with the full screen.
  await page.locator('page-announcements').evaluate((film) => film.requestFullscreen());
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect.poll(() => page.evaluate(() => document.fullscreenElement)).toBeNull();
  expect(address(page)).toBe('/announcements');
});

test('the loader closes if the user leaves the page before the reply', async ({ page, school }) => {
  await installOnPhone(page, 'android');
  await openForm(page);
  // The reply is released at the very end, so nothing but leaving the page can close the loader.
  const late = school.faults.hold('login_with_password');
  await signIn(page, 'teacher', 'school');
  const loader = page.locator('ion-loading');
  await loader.waitFor();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect.poll(() => address(page)).toBe('/tutorial');
  await loader.waitFor({ state: 'detached' });
  late.release();
});

test('the Enter key moves to the next field, and sends the form in the last field', async ({
  page,
  requests,
}) => {
  // On a slow phone, users fill in this form before the phone is idle, so the companions haven't started.
  await page.addInitScript(() => (globalThis.requestIdleCallback = () => 0));
  await openForm(page);
  const name = page.getByLabel('Username');
  const password = page.getByRole('textbox', { name: 'Password' });
  const sent = () => requests.filter(({ url }) => url.includes('login_with_password')).length;
  // The password is filled in first, so the form is complete when Enter is pressed in the user
  // name. Even then the key must only move the focus.
  await password.fill('school');
  await name.fill('teacher');
  await name.press('Enter');
  await expect
    .poll(() => password.evaluate((field) => field === document.activeElement))
    .toBe(true);
  // Once the focus has moved, the key has been handled, so a count of 0 is meaningful here.
  expect(sent()).toBe(0);
  await password.press('Enter');
  await expect.poll(sent).toBe(1);
});

test('the Enter key moves from a text field to a time field', async ({ page, school }) => {
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'User Visit').click();
  await button(page, 'New record').click();
  await page.locator('ion-fab-list').getByText('Visitor', { exact: true }).click();
  const form = page.locator('gate-form').first();
  await form.getByLabel('Mobile Number').press('Enter');
  // The time field is no plain text input, so the test looks for the focus inside date-field, on
  // the element labelled Time In.
  await form.locator('date-field :focus', { hasText: 'Time In' }).waitFor();
});

test('goes back without a question while a comment is being sent, unless sending fails', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/announcements');
  await page.locator('page-announcements ion-card').first().click();
  const details = page.locator('page-announcements-details');
  const back = details.getByRole('button', { name: 'Back' });
  await details.getByRole('textbox').fill('Count me in');

  // This request will fail once it is released. Back is pressed before that, when the app can't
  // know about the failure yet.
  const lost = school.faults.hold('add_comment', { status: 500 });
  await button(details, 'Send').click();
  await lost.arrived;
  await back.click();
  lost.release();
  // The comment is not saved after all, so the app must now ask before it throws the text away.
  // Cancel keeps the page and the text for a second try.
  const question = page.getByText('Discard changes ?');
  await question.waitFor();
  await button(page, 'Cancel').click();
  await question.waitFor({ state: 'detached' });

  const late = school.faults.hold('add_comment');
  await button(details, 'Send').click();
  await late.arrived;
  await back.click();
  // The reply is still held at this point, so a question would have to come from leaving too
  // eagerly.
  expect(await question.count()).toBe(0);
  late.release();
  await expect.poll(() => address(page)).toBe('/announcements');
});

test('lets the user leave a form while a slow server saves it, and then updates the list', async ({
  page,
  school,
}) => {
  await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/my-leave');
  await tab(page, 'Leaves').click();
  await button(page, 'Apply Leave').click();
  await page.getByText('Full day').click();
  await page.getByLabel('Reason').fill('Rest');
  // Only the POST is held. Loading the list uses the same path and must still get its answer.
  const late = school.faults.hold('/leaves', { method: 'POST' });
  // The page below has a button with the same name, so the last one is that of the form.
  await button(page, 'Apply Leave').last().click();
  // The loader covers the page, but not the question.
  await page.locator('ion-loading').waitFor();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await page.getByText('Still being sent. Leave anyway?').waitFor();
  // The POST can't answer while it is held, so this matches the list that loads after leaving. The
  // test starts to listen before the click that causes it.
  const reloaded = page.waitForResponse(/\/leaves$/);
  await button(page, 'Leave').click();
  await expect.poll(() => address(page)).toBe('/my-leave');
  await page.locator('ion-loading').waitFor({ state: 'detached' });
  await page.locator('page-apply-leave').waitFor({ state: 'detached' });
  // This list was loaded before the leave was saved. The new entry can therefore appear only if
  // the app updates the list again after the late reply.
  await reloaded;
  late.release();
  await page.locator('page-my-leave').getByText('Rest', { exact: true }).waitFor();
});
