/*
 * Drives the leave screens against a local school, first as an employee who applies, corrects or
 * withdraws, then as the head who approves or denies. The tests act through the page and check
 * either what it shows or the school's own records, which leavesAt returns as live objects:
 * changing one in a test changes what the server answers next. Failed, held or lost replies are
 * set up in school.faults by path. Order matters throughout: a fault, a hold or a waitForResponse
 * has to be in place before the click whose request it should catch.
 */
import type { Page } from 'playwright-core';
import { leavesOf } from '../local-school/records/leave.ts';
import { daysFromNow, dayText } from '../local-school/records/samples.ts';
import { accountOf, address, expect, openSignedIn, test, type LocalSchool } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { back, button, loadAll, tab, toast } from './screen.ts';

const file = { name: 'slip.pdf', mimeType: 'application/pdf', size: 500 };

/** Opens an account's leave on a phone that has one file. */
async function openLeave(page: Page, school: LocalSchool, username: string, path = '/my-leave') {
  // Every pick returns this same single file, so a test that wants two attachments has to tap Add
  // Attachments twice.
  await installOnPhone(page, 'android', {
    'FilePicker.pickFiles': { files: [{ ...file, webPath: '/local/assets/files/slip.pdf' }] },
  });
  await openSignedIn(page, school, username, path);
}

/**
 * Searches only the first school and compares employees by identity. The array is a new one on
 * each call, but its elements are the stored records, so a test can edit a leave through it but
 * can't remove one.
 */
const leavesAt = (school: LocalSchool, username: string) =>
  leavesOf(school.schools[0]).filter(
    ({ employee }) => employee === accountOf(school, username).employee,
  );

test('a teacher applies for several days with two files, after one upload has failed', async ({
  page,
  school,
}) => {
  await openLeave(page, school, 'teacher');
  await tab(page, 'Leaves').click();
  const rows = page.locator('page-my-leave ion-item');
  const before = leavesAt(school, 'teacher').length;
  // Waits until the list shows every stored leave. Otherwise the later check for one more row
  // could count rows that were still loading.
  await expect.poll(() => rows.count()).toBe(before);

  await button(page, 'Apply Leave').click();
  await button(page, 'Multiple days').click();
  await page.getByText('You are applying leave for 2 days').waitFor();
  // The characters &, % and + have a meaning in URLs and form bodies, so the text arrives
  // unchanged only if the app encodes it.
  await page.getByLabel('Reason').fill('Rest & 100 % sun + sea');
  // Without a times value the fault hits one request, so the first upload fails and the retry gets
  // through.
  school.faults.add({ path: '/local/bucket/', status: 500 });
  await button(page, 'Add Attachments').click();
  await page.getByRole('button', { name: 'Upload again' }).waitFor();
  const send = page.locator('page-apply-leave send-button').getByRole('button');
  // Sending stays blocked while an upload has failed, or the application would go out without its
  // file.
  await expect.poll(() => send.isDisabled()).toBe(true);
  await page.getByRole('button', { name: 'Upload again' }).click();
  await button(page, 'Add Attachments').click();
  await expect.poll(() => page.locator('attachment-chip').count()).toBe(2);
  await expect.poll(() => send.isEnabled()).toBe(true);
  await send.click();

  await toast(page, 'Applied succesfully');
  await rows.getByText('Rest & 100 % sun + sea').waitFor();
  await expect.poll(() => rows.count()).toBe(before + 1);
  expect(leavesAt(school, 'teacher')[0].attachments.map(({ name }) => name)).toEqual([
    'slip.pdf',
    'slip.pdf',
  ]);
});

test('after a refusal, the teacher corrects the application and keeps its files', async ({
  page,
  school,
}) => {
  await openLeave(page, school, 'teacher', '/apply-leave/multiple');
  await button(page, 'Add Attachments').click();
  await page.locator('attachment-chip').waitFor();
  // The refusal comes with status 200, so the app has to look at success and not at the status.
  // The description carries markup, which must not appear as text in the alert.
  const refusal = {
    success: false,
    description: 'Not <b>possible</b>.',
    reasons: ['It overlaps.', 'Too long.'],
  };
  // The method limits the fault to sending the application, so requests that only read leaves
  // still work.
  school.faults.add({ path: '/leaves?', method: 'POST', status: 200, body: refusal });
  const send = page.locator('send-button').getByRole('button');
  await send.click();
  const alert = page.getByRole('alertdialog');
  await alert.getByText('Not possible.').waitFor();
  // The s flag lets the dot match line breaks, so the reasons may stand on separate lines but must
  // keep their order.
  await expect.poll(() => alert.textContent()).toMatch(/It overlaps\..*Too long\./s);
  await button(page, 'OK').click();

  await page.getByLabel('Reason').fill('Shorter');
  await send.click();
  await toast(page, 'Applied succesfully');
  // toMatchObject compares the length of arrays too, so this also proves that sending twice didn't
  // attach the file twice.
  expect(leavesAt(school, 'teacher')[0]).toMatchObject({
    reason: 'Shorter',
    attachments: [{ name: 'slip.pdf' }],
  });
});

test('without a default type, the employee must choose one before sending', async ({
  page,
  school,
  requests,
}) => {
  // The form gets its leave types from this request. While it has failed, sending must be
  // impossible.
  school.faults.add({ path: '/leaves/overview', status: 500 });
  await openLeave(page, school, 'gate@hilltop', '/apply-leave/half');
  const send = page.locator('send-button').getByRole('button');
  await button(page, 'Try again').waitFor();
  await expect.poll(() => send.isDisabled()).toBe(true);
  await button(page, 'Try again').click();

  await page.getByText('Select a leave type').waitFor();
  // The button works now, but with no type chosen the tap may only show the message. The request
  // log below proves that nothing was posted.
  await send.click();
  await toast(page, 'Select a leave type');
  expect(requests.filter(({ method, url }) => method === 'POST' && /leaves/.test(url))).toEqual([]);

  await page.locator('ion-select').click();
  await page.locator('ion-action-sheet').getByText('Sick leave').click();
  await page.getByText('Afternoon').click();
  await send.click();
  // The list shows the application even though the employee has no credit.
  await tab(page, 'Leaves').click();
  await page.getByText('Sick leave · Half day').waitFor();
});

test('a teacher can withdraw an application until it is decided', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/my-leave');
  await tab(page, 'Leaves').click();
  const [leave] = leavesAt(school, 'teacher');
  // The page already shows the application from the list. Its own request must not return the new state.
  const details = page.waitForResponse((reply) => reply.url().includes(`/leaves/${leave.id}?`));
  await page.locator('page-my-leave').getByText('Pending approval').click();
  await details;
  // Decides the leave behind the app's back: the open page still offers the withdrawal, and the
  // server has to refuse it.
  leave.state = 'approved';
  await button(page, 'Withdraw Application').click();
  await button(page, 'Confirm').click();
  await page.getByRole('alertdialog').getByText('Application expired').waitFor();
  await button(page, 'OK').click();
  // After the refusal the page must show the new state instead of the pending one it had loaded.
  await page.locator('page-leave-details').getByText('Leave Approved').waitFor();

  // The same record becomes pending again, so going back and reopening it must offer the
  // withdrawal once more.
  leave.state = 'pending';
  await page.locator('page-leave-details').getByRole('button', { name: 'Back' }).click();
  await page.locator('page-my-leave').getByText('Pending approval').click();
  await button(page, 'Withdraw Application').click();
  await button(page, 'Confirm').click();
  await expect.poll(() => address(page)).toBe('/my-leave');
  await tab(page, 'Leaves').click();
  // Waits for another row first. A count of zero pending rows would also be true of a list that is
  // still empty.
  await page.getByText('Mark as Absent').waitFor();
  await expect.poll(() => page.getByText('Pending approval').count()).toBe(0);
});

test('a withdrawn application disappears, even if the list fails to reload', async ({
  page,
  school,
}) => {
  const [leave] = leavesAt(school, 'teacher');
  // An absence can have the same id.
  leavesAt(school, 'teacher').find(({ state }) => state === 'marked_as_absent')!.id = leave.id;
  await openSignedIn(page, school, 'teacher', '/my-leave');
  await tab(page, 'Leaves').click();
  const list = page.locator('page-my-leave');
  const details = page.waitForResponse((reply) => reply.url().includes(`/leaves/${leave.id}?`));
  await list.getByText('Pending approval').click();
  await details;
  await button(page, 'Withdraw Application').click();
  // Added only after the details have loaded, so that it strikes the reload that follows the
  // withdrawal. Two failures are needed to keep the list from recovering before the message is
  // checked.
  school.faults.add({ path: '/leaves', method: 'GET', status: 500, times: 2 });
  await button(page, 'Confirm').click();
  // The message proves that the reload failed, so the row can only vanish because the app removes
  // it itself.
  await list.getByText('This could not be updated.').waitFor();
  await expect.poll(() => list.getByText('Pending approval').count()).toBe(0);
  // The absence shares the id of the withdrawn leave and must stay, so removing rows by id alone
  // would fail here.
  await list.getByText('Mark as Absent').waitFor();
});

/**
 * Opens the first request that shows this name and returns the details page. Callers search inside
 * that locator because the list can remain in the document behind it.
 */
async function openRequest(page: Page, name: string) {
  const request = page.locator('page-leave-requests li').filter({ hasText: name });
  await request.getByRole('button', { name: 'Take Action' }).first().click();
  return page.locator('page-leave-requests-details');
}

test('the head approves leave once, with only one unpaid day', async ({
  page,
  school,
  requests,
}) => {
  await openSignedIn(page, school, 'admin', '/leave-requests');
  const [leave] = leavesAt(school, 'teacher');
  // With this last day the details count 2 additional leaves. Clearing the first checkbox leaves
  // 1, and the unpaid day stored in the end is the last day.
  Object.assign(leave, { last_day: dayText(daysFromNow(14)) });
  school.faults.add({ path: 'marked_as_absent=', status: 500 });
  const details = await openRequest(page, leave.employee.full_name);
  const approve = details.getByRole('button', { name: 'Approve Leave Request' });
  await button(page, 'Try again').waitFor();
  // Without the absences the head can't judge the unpaid days, so approving waits for a successful
  // retry.
  await expect.poll(() => approve.isDisabled()).toBe(true);
  await button(page, 'Try again').click();

  await details.getByText('2 additional leaves taken').click();
  await page.getByRole('checkbox').first().click();
  await button(page, 'OK').click();
  await details.getByText('1 additional leave taken').waitFor();
  await details.getByLabel('Approver Remark').fill('Fun & 100 % learning');
  await approve.click();
  const lateReply = school.faults.hold('/approve_leave');
  // A double tap on Yes must send one request, which the count at the end checks. Holding the
  // reply keeps the page open long enough to see that the button is disabled meanwhile.
  await button(page, 'Yes').dblclick();
  await lateReply.arrived;
  await expect.poll(() => approve.isDisabled()).toBe(true);
  lateReply.release();
  await expect.poll(() => address(page)).toBe('/leave-requests');
  expect(leave).toMatchObject({
    state: 'approved',
    remark: 'Fun & 100 % learning',
    loss_of_pay: [leave.last_day],
  });
  expect(requests.filter(({ url }) => url.includes('/approve_leave'))).toHaveLength(1);
});

test('after a lost reply, the page shows what the head has decided', async ({ page, school }) => {
  await openSignedIn(page, school, 'admin', '/leave-requests');
  const [leave] = leavesAt(school, 'teacher');
  Object.assign(leave, { last_day: dayText(daysFromNow(14)) });
  const details = await openRequest(page, leave.employee.full_name);
  await details.getByText('2 additional leaves taken').click();
  await page.getByRole('checkbox').first().click();
  await button(page, 'OK').click();
  const approve = details.getByRole('button', { name: 'Approve Leave Request' });
  await details.getByLabel('Approver Remark').fill('Enjoy it');
  // The first request doesn't reach the server, so the head's choice must stay.
  for (const afterStoring of [false, true]) {
    // Status 0 is a request without a reply. In the first round nothing is stored, and in the
    // second the approval is stored before the reply is lost.
    school.faults.add({ path: '/approve_leave', status: 0, afterStoring });
    // The page reloads after the failure. The next round must wait for that, or it would act on
    // the old state.
    const reloaded = page.waitForResponse(/marked_as_absent=/);
    await approve.click();
    await button(page, 'Yes').click();
    await toast(page, 'Something went wrong');
    await reloaded;
  }
  await expect.poll(() => approve.count()).toBe(0);
  await details.getByText('Loss of pay', { exact: true }).waitFor();
  expect(await details.getByRole('switch').count()).toBe(0);
  // The unpaid day was chosen before the first failure, so finding it here shows that the choice
  // survived the reload.
  expect(leave).toMatchObject({ remark: 'Enjoy it', loss_of_pay: [leave.last_day] });
  // The server has everything, so the app asks nothing.
  await back(page, 'page-leave-requests-details');
  await expect.poll(() => address(page)).toBe('/leave-requests');
});

test('the head must confirm a denial, and the applicant sees the reason', async ({
  page,
  school,
  requests,
}) => {
  await openSignedIn(page, school, 'admin', '/leave-requests');
  const [leave] = leavesAt(school, 'teacher');
  const details = await openRequest(page, leave.employee.full_name);
  await details.getByLabel('Approver Remark').fill('Exams & 100 % of us are needed');
  await button(details, 'Deny Leave').click();
  // No must send nothing. The count of one request further down covers this tap as well as the
  // later Yes.
  await button(page, 'No').click();
  // The next taps must not land on the dialog that is still closing.
  await page.getByRole('alertdialog').waitFor({ state: 'detached' });
  await button(details, 'Deny Leave').click();
  await button(page, 'Yes').click();
  await expect.poll(() => address(page)).toBe('/leave-requests');
  expect(leave).toMatchObject({
    state: 'rejected',
    remark: 'Exams & 100 % of us are needed',
    loss_of_pay: [],
  });
  expect(requests.filter(({ url }) => /(deny|approve)_leave/.test(url))).toHaveLength(1);

  // The new page shares cookies and storage with the head's page, which isn't used after this.
  const other = await page.context().newPage();
  await openSignedIn(other, school, 'teacher', '/my-leave');
  await tab(other, 'Leaves').click();
  await other.locator('page-my-leave').getByText('Rejected').first().click();
  await other.getByText('Exams & 100 % of us are needed').waitFor();
});

test('a withdrawn application cannot be approved and disappears from the list', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'admin', '/leave-requests');
  const [leave] = leavesAt(school, 'teacher');
  const name = leave.employee.full_name;
  const details = await openRequest(page, name);
  const approve = details.getByRole('button', { name: 'Approve Leave Request' });
  // An enabled button shows that the details have loaded. The leave may only vanish after that,
  // since the test is about a page that is out of date.
  await expect.poll(() => approve.isEnabled()).toBe(true);
  const leaves = leavesOf(school.schools[0]);
  // The removal needs the school's own array, because leavesAt would only give a filtered copy.
  leaves.splice(leaves.indexOf(leave), 1);
  await approve.click();
  await button(page, 'Yes').click();
  await page.getByRole('alertdialog').getByText('This application has been withdrawn.').waitFor();
  await button(page, 'OK').click();
  await details.getByRole('button', { name: 'Back' }).click();
  await expect
    .poll(() => page.locator('page-leave-requests li').filter({ hasText: name }).count())
    .toBe(0);
});

test('a decided request disappears at once, and the past ones keep their scroll position', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'admin', '/leave-requests');
  const rows = page.locator('page-leave-requests li');
  const [leave] = leavesAt(school, 'teacher');
  const details = await openRequest(page, leave.employee.full_name);
  const lateReply = school.faults.hold('pending_leave_applications');
  await button(details, 'Deny Leave').click();
  await button(page, 'Yes').click();
  await lateReply.arrived;
  await details.waitFor({ state: 'detached' });
  // The reply with the new list is still held, so the app itself must have removed the row.
  await expect.poll(() => rows.filter({ hasText: leave.employee.full_name }).count()).toBe(0);
  lateReply.release();

  await tab(page, 'Past Applications').click();
  // The index starts at zero, so this is row 150, and the loop below scrolls until more than 150
  // rows exist.
  const card = rows.nth(149);
  await expect
    .poll(async () => {
      await page.locator('page-leave-requests list-end').scrollIntoViewIfNeeded();
      return rows.count();
    })
    .toBeGreaterThan(150);
  await card.scrollIntoViewIfNeeded();
  const position = (await card.boundingBox())!.y;
  // Index 1 among the decided leaves is the second row of the list, checked below as rows.nth(1).
  // It isn't the opened card, so only a reload of the list can reveal its new state.
  const second = leavesOf(school.schools[0]).filter(({ state }) => state !== 'pending')[1];
  await button(card, 'View Details').click();
  second.state = 'rejected';
  // Reloading the visible rows must not wait for this page.
  school.faults.hold('past_leave_applications?page=11');
  await back(page, 'page-leave-requests-details');
  await rows.nth(1).getByText('Rejected').waitFor();
  // Compared without polling: the second row has already changed, so a jump caused by the reload
  // would show.
  expect((await card.boundingBox())!.y).toBe(position);
});

test('the list says why it has failed, and then shows each pending request once', async ({
  page,
  school,
}) => {
  const refusal = { status: 422, body: { error: 'Leave is closed today.' } };
  // The first request uses up this fault, although its path also matches page 3. The other fault
  // stays until the list gets that far.
  school.faults.add({ path: 'pending_leave_applications', ...refusal });
  school.faults.add({ path: 'pending_leave_applications?page=3', status: 500 });
  await openSignedIn(page, school, 'admin', '/leave-requests');
  await toast(page, 'Leave is closed today.');
  await loadAll(page.locator('page-leave-requests li'), 60);
});
