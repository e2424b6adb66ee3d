import type { Page } from 'playwright-core';
import { lastCode } from '../local-school/codes.ts';
import { gateRecordsOf } from '../local-school/records/gate.ts';
import { address, expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';
import { back, button, loadAll, tab, toast } from './screen.ts';

const rows = (page: Page) => page.locator('page-gate-management li');

const recordsAt = (school: LocalSchool) => gateRecordsOf(school.schools[0]);

/** Opens a record directly, as a push notification does. */
async function openRecord(page: Page, school: LocalSchool, account: string, state: object) {
  await page.addInitScript((state) => history.replaceState(state, ''), state);
  await openSignedIn(page, school, account, '/user-details');
}

test('loads each pass once, even if a page of the list fails', async ({ page, school }) => {
  school.faults.add({ path: 'gate_passes?page=3', status: 500 });
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'Gate Pass').click();
  await loadAll(rows(page), recordsAt(school).gate_pass.length);
});

test('keeps the tab of a list that failed to load, and loads the other lists', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'api/user_entry_logs', status: 500 });
  await openSignedIn(page, school, 'gate', '/gate-management');
  await button(page, 'Try again').waitFor();
  await tab(page, 'User Visit').click();
  await rows(page).first().waitFor();
  await tab(page, 'User Entry').click();
  await button(page, 'Try again').click();
  await rows(page).first().waitFor();
});

test('shows a visit as approved that was pending before the gate keeper locked the phone', async ({
  page,
  school,
}) => {
  const visit = recordsAt(school).visitor_record.find(({ status }) => status === 'pending')!;
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'User Visit').click();
  const row = rows(page).nth(recordsAt(school).visitor_record.indexOf(visit));
  await row.getByText('Pending').waitFor();
  visit.status = 'approved';
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await row.getByText('Approved').waitFor();
});

const passHours = (page: Page, hours: number) =>
  page.evaluate((hours) => {
    const { now } = Date;
    Date.now = () => now() + hours * 3_600_000;
    document.dispatchEvent(new Event('visibilitychange'));
  }, hours);

test('completes a pass when the person returns, and says so even if the list fails to reload', async ({
  page,
  school,
}) => {
  await setClock(page, new Date(Date.UTC(2026, 9, 7, 7, 10)));
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'Gate Pass').click();
  const [pass] = recordsAt(school).gate_pass;
  await rows(page).first().getByText('Return Pending').waitFor();
  await rows(page).first().click();
  const timeIn = page.locator('page-user-details date-field');
  await timeIn.getByText('09:10 AM').waitFor();
  await passHours(page, 2);
  await timeIn.getByText('11:10 AM').waitFor();
  // Only the first page: the list may still be loading the second one.
  school.faults.add({ path: 'gate_passes?page=1', status: 500 });
  await button(page, 'Submit').click();
  await toast(page, 'Completed');
  await button(page, 'Try again').click();
  await rows(page).first().getByText('Completed').waitFor();
  expect(pass.values['time_in']).toBe('11:10');
});

test('lets an employee approve their visitor, unless somebody has already answered', async ({
  page,
  school,
}) => {
  const visit = recordsAt(school).visitor_record.find(
    ({ visitee, status }) => visitee?.full_name === 'Tomas Berg' && status === 'pending',
  )!;
  await openRecord(page, school, 'teacher', { id: visit.id, type: 'userVisit' });
  await button(page, 'Approve').waitFor();
  await page.getByRole('heading', { name: String(visit.values['visitor_name']) }).waitFor();
  visit.status = 'denied';
  await button(page, 'Approve').click();
  await button(page, 'OK').click();
  await toast(page, 'This visit has been answered.');
  expect(address(page)).toBe('/user-details');

  visit.status = 'pending';
  await button(page, 'Approve').click();
  await button(page, 'OK').click();
  await toast(page, 'Approved');
  // Teachers may not see the lists of the gate.
  await expect.poll(() => address(page)).toBe('/tabs/home');
  expect(visit.status).toBe('approved');
});

test('lets an employee deny a visit, but only after a confirmation', async ({ page, school }) => {
  const visit = recordsAt(school).visitor_record.find(
    ({ visitee, status }) => visitee?.full_name === 'Tomas Berg' && status === 'pending',
  )!;
  await openRecord(page, school, 'teacher', { id: visit.id, type: 'userVisit' });
  await button(page, 'Reject').click();
  await button(page, 'Cancel').click();
  await page.getByRole('alertdialog').waitFor({ state: 'detached' });
  expect(visit.status).toBe('pending');
  await button(page, 'Reject').click();
  await button(page, 'OK').click();
  await toast(page, 'Denied');
  await expect.poll(() => address(page)).toBe('/tabs/home');
  expect(visit.status).toBe('denied');
});

test('after a lost reply, shows the answer to a visit instead of the buttons', async ({
  page,
  school,
}) => {
  const { id } = recordsAt(school).visitor_record.find(
    ({ visitee, status }) => visitee?.full_name === 'Tomas Berg' && status === 'pending',
  )!;
  await openRecord(page, school, 'teacher', { id, type: 'userVisit' });
  school.faults.add({ path: 'update_status', status: 0, afterStoring: true });
  await button(page, 'Reject').click();
  await button(page, 'OK').click();
  await toast(page, 'Something went wrong');
  await page.locator('page-user-details').getByText('Denied').waitFor();
  expect(await button(page, 'Reject').count()).toBe(0);
});

test('goes back to home from a failed visit if the user may not see the lists', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'api/visitor_records/', status: 500 });
  await openRecord(page, school, 'teacher', { id: 1, type: 'userVisit' });
  await button(page, 'Try again').waitFor();
  await back(page, 'page-user-details');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});

test('shows a toast and closes the page if a teacher may not see the record', async ({
  page,
  school,
}) => {
  await openRecord(page, school, 'teacher', { id: 1, type: 'gatePass' });
  await toast(page, 'Permission Denied');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});

/** Opens the form for a new record, for example for the list "Gate Pass" and the type "Student". */
async function openForm(
  page: Page,
  school: LocalSchool,
  listName: string,
  personType: string,
  tabIndex: 0 | 1,
) {
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, listName).click();
  await button(page, 'New record').click();
  await page.locator('ion-fab-list').getByText(personType, { exact: true }).click();
  await page.locator('page-gate-form ion-segment-button').nth(tabIndex).click();
  const form = page.locator('gate-form').nth(tabIndex);
  await form.waitFor();
  return form;
}

test('sends a pass only once after a double tap, with the person and the permission', async ({
  page,
  school,
}) => {
  const form = await openForm(page, school, 'Gate Pass', 'Student', 1);
  await form.getByText('Two Way').click();
  // The reply for the first letters arrives last.
  const staleReply = school.faults.hold('student_name=be');
  await form.getByLabel('Name', { exact: false }).first().fill('be');
  await staleReply.arrived;
  await form.getByLabel('Name', { exact: false }).first().fill('amara');
  await form.locator('li').first().waitFor();
  staleReply.release();
  await form.locator('li').getByText('Amara Okafor').press('Enter');
  await form.getByLabel('Reason').fill('Dentist');

  // The typed name is in the field, but no person is chosen.
  const permission = form.getByLabel('Permission By');
  await permission.fill('Miriam');
  const submit = form.getByRole('button', { name: 'Submit' });
  await submit.click();
  await form.getByText('Permission By must be selected.').waitFor();
  await permission.fill('Miriam C');
  await form.locator('li').getByText('Miriam Castell').click();

  const countBefore = recordsAt(school).gate_pass.length;
  const reply = school.faults.hold('api/gate_passes', { method: 'POST' });
  await submit.dblclick();
  await reply.arrived;
  reply.release();
  await toast(page, 'Gate Pass created successfully.');
  await rows(page).first().getByText('Return Pending').waitFor();
  const passes = recordsAt(school).gate_pass;
  expect(passes).toHaveLength(countBefore + 1);
  expect(passes[0].person.full_name).toBe('Amara Okafor');
  expect(passes[0].values['permitted_by_id']).toBe(school.schools[0].employees[0].user_id);
});

test('clears the student after a change of the batch, and keeps the form after a refusal', async ({
  page,
  school,
}) => {
  const form = await openForm(page, school, 'User Entry', 'Student', 0);
  const choose = async (batch: string) => {
    await form.locator('ion-select', { hasText: 'Batch' }).click();
    await page.locator('ion-popover').getByText(batch).waitFor();
    // The list is still open, so an error would be too early.
    expect(await form.getByText("can't be blank").count()).toBe(0);
    await page.locator('ion-popover').getByText(batch).click();
    await page.locator('ion-popover').waitFor({ state: 'detached' });
  };
  const name = form.getByLabel('Name').first();
  await expect.poll(() => name.isDisabled()).toBe(true);
  await choose('Grade 5 - A');
  await name.fill('a');
  await form.locator('li').getByText('Amara Okafor').click();
  await choose('Grade 8 - A');
  await expect.poll(() => name.inputValue()).toBe('');
  await choose('Grade 5 - A');
  await name.fill('bilal');
  await form.locator('li').first().click();

  school.faults.add({ path: 'user_entry_logs', method: 'POST', status: 200, body: { success: 0 } });
  await form.getByRole('button', { name: 'Submit' }).click();
  await toast(page, 'Something went wrong');
  await expect.poll(() => name.inputValue()).toBe('Bilal Haddad');
  await form.getByRole('button', { name: 'Submit' }).click();
  await rows(page).getByText('Bilal Haddad').first().waitFor();
  expect(recordsAt(school).user_entry_log[0].person.full_name).toBe('Bilal Haddad');
});

test('updates the time and the date in an open form until the user starts to fill it in', async ({
  page,
  school,
}) => {
  await setClock(page, new Date(Date.UTC(2026, 9, 7, 20, 10)));
  const form = await openForm(page, school, 'User Entry', 'Student', 1);
  await form.getByText('10:10 PM').waitFor();
  await passHours(page, 9);
  await form.getByText('07:10 AM').waitFor();
  await page.getByText('Date: 08 Oct 2026').waitFor();
  await form.getByLabel('Note').fill('Late');
  await passHours(page, 1);
  await page.waitForTimeout(1100);
  expect(await form.getByText('07:10 AM').count()).toBe(1);
});

test('sends the visit of a parent with a verified number, a photo and another visitor', async ({
  page,
  school,
}) => {
  // The request that tells whether the school accepts photos fails. A tap on the button repeats it.
  school.faults.add({ path: 's3_upload_policy', status: 500 });
  const form = await openForm(page, school, 'User Visit', 'Parent', 1);
  const name = form.getByLabel('Student Name');
  // The guardians of the first student arrive after the user has chosen the second student.
  const { students } = school.schools[0];
  const [first] = students;
  const second = students.find(
    ({ batch, guardians }) => batch !== first.batch && guardians.length,
  )!;
  const staleReply = school.faults.hold(`student_id=${first.id}`);
  await name.fill(first.full_name);
  await form.locator('li').first().click();
  await staleReply.arrived;
  await name.fill(second.full_name.split(' ')[0]);
  await form.locator('li').getByText(second.full_name).click();
  staleReply.release();
  await form.locator('ion-select', { hasText: 'Parent Name' }).click();
  const [guardian] = second.guardians;
  await expect
    .poll(() => page.locator('ion-popover ion-item').allTextContents())
    .toEqual([expect.stringContaining(guardian.full_name)]);
  await page.locator('ion-popover').getByText(guardian.full_name).click();

  await form.getByLabel('Mobile Number').fill('0770090012');
  await button(page, 'GET OTP').click();
  await toast(page, 'OTP sent successfully');
  // When the dialog has opened, it takes the focus. A text typed before would be lost.
  await page.locator('ion-modal:focus-within page-otp-modal').waitFor();
  const code = page.locator('page-otp-modal').getByLabel('OTP');
  await code.fill('wrong');
  await button(page, 'Proceed').click();
  await toast(page, 'OTP verification failed');
  await button(page, 'Resend OTP').click();
  await toast(page, 'OTP sent successfully');
  await code.fill(lastCode(school.schools[0]));
  await code.press('Enter');
  await expect.poll(() => button(page, 'GET OTP').count()).toBe(0);

  const openCamera = async () => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Take a photo').click();
    return chooser;
  };
  const photo = { name: 'visitor.png', mimeType: 'image/png', buffer: await page.screenshot() };
  school.faults.add({ path: '/local/bucket/', status: 500 });
  const camera = await openCamera();
  // The form waits for the photo.
  await expect.poll(() => button(form, 'Submit').isDisabled()).toBe(true);
  await camera.setFiles(photo);
  await form.getByText('The photo could not be sent.').waitFor();
  await button(page, 'Upload again').click();
  // The gate keeper cancels a second photo. The first one stays.
  await (await openCamera()).element().dispatchEvent('cancel');

  await button(page, 'Choose').click();
  const person = page.locator('page-choose-person');
  await person.getByLabel('Person to Visit').fill('tomas');
  await person.locator('li').getByText('Tomas Berg').click();
  await button(page, 'Proceed').click();
  await form.getByText('Tomas Berg - Science').waitFor();

  await button(page, 'Add More').click();
  await page.locator('page-add-visitor').getByLabel('Name').fill('Wei Chen');
  await page.locator('page-add-visitor').getByLabel('Mobile Number').fill('55501');
  await button(page, 'Proceed').click();
  await page.getByText('Mobile Number must be of minimum 10 characters').waitFor();
  await page.locator('page-add-visitor').getByLabel('Mobile Number').fill('5550142234');
  await page.locator('page-add-visitor').getByLabel('Mobile Number').press('Enter');
  await form.getByText('Wei Chen').waitFor();

  await form.getByLabel('Reason').fill('Science fair');
  await form.getByRole('button', { name: 'Submit' }).click();
  await rows(page).first().getByText(guardian.full_name).waitFor();
  const [visit] = recordsAt(school).visitor_record;
  expect(visit).toMatchObject({
    person: { id: second.id },
    visitee: { full_name: 'Tomas Berg' },
    values: {
      guardian_id: guardian.id,
      visitor_name: guardian.full_name,
      visitor_contact_no: '0770090012',
      mobile_verified: true,
      visitor_photo: { attachment_size: '' },
      additional_visitors: [{ visitor_name: 'Wei Chen', visitor_contact_no: '5550142234' }],
    },
  });
});

test('opens the reports with one request, and loads a failed page of the table on the second tap', async ({
  page,
  school,
  requests,
}) => {
  await openSignedIn(page, school, 'admin', '/gate-management');
  await button(page, 'Reports').click();
  const report = page.locator('page-gate-management-reports');
  await report.locator('app-chart canvas').first().waitFor();
  const reportRequests = () =>
    requests.map(({ url }) => url).filter((url) => /gate_management\//.test(url));
  expect(reportRequests()).toEqual([
    expect.stringMatching(/statistics\?entry_type=user_entry_log$/),
  ]);

  const names = report.locator('td:nth-child(2)');
  await report.getByRole('switch').click();
  await tab(report, 'Gate Pass').locator('button').press('Enter');
  const passes = recordsAt(school).gate_pass;
  const { full_name } = passes[0].person;
  const first = passes
    .slice(0, 10)
    .map(({ person, deleted }) => (deleted ? 'Deleted User' : person.full_name));
  await expect.poll(() => names.allInnerTexts()).toEqual(first);
  school.faults.add({ path: 'page=3', status: 500 });
  await button(report, 'page 3').click();
  await toast(page, 'Something went wrong');
  await expect.poll(() => report.locator('[aria-current]').innerText()).toBe('1');
  expect(await names.allInnerTexts()).toEqual(first);
  await button(report, 'page 3').click();
  await report.getByRole('row', { name: /^21 / }).waitFor();

  await button(report, 'Filters').click();
  await page.getByLabel('User Name').fill(full_name);
  await page.getByRole('radio', { name: 'Today' }).click();
  await page.keyboard.press('ArrowRight');
  await button(page, 'Apply').click();
  await expect.poll(async () => new Set(await names.allInnerTexts())).toEqual(new Set([full_name]));
  expect(reportRequests().at(-1)).toMatch(
    /\?page=1&entry_type=gate_pass&date_range=week&username=/,
  );
});
