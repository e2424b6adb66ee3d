/*
 * Drives the attendance register in a browser page and compares what the page shows with the
 * absences in the local school's records. Most tests start in openRegister, which fixes a Monday
 * morning and opens the register of one class, while the lesson test gets there through the course
 * and class fields. The tests steer the server through school.faults: add lets matching requests
 * fail, and hold keeps a reply back until release. A hold has to be in place before the tap that
 * sends its request, and awaiting arrived makes sure that the request is under way before the test
 * changes the page or the records.
 */
import type { Page } from 'playwright-core';
import { absencesOf, labelsOf, mark as markFor } from '../local-school/records/attendance.ts';
import { accountOf, expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';
import { back, toast } from './screen.ts';
import { signIn } from './sign-in.ts';

/** Sets the clock to a Monday, before the first lesson. */
const beginOnMonday = (page: Page) => setClock(page, new Date(2026, 9, 5, 7, 30));

/** Opens the register of Grade 5 A, with the same state as from My Class. */
async function openRegister(page: Page, school: LocalSchool) {
  // The clock comes first, so that the app already starts on the date that the history state below
  // names.
  await beginOnMonday(page);
  const [{ id, name, full_name: fullName }] = school.schools[0].batches;
  // The script runs before the app's own code each time a document loads. An entry that already
  // has a state keeps it, so what the app stores there later survives a reload.
  await page.addInitScript((state) => void (history.state ?? history.replaceState(state, '')), {
    batch: { id, name, fullName },
    date: '2026-10-05',
    attendanceRegisterType: 'Daily',
  });
  await openSignedIn(page, school, 'teacher', '/mark-attendance');
  // A visible student shows that the register has loaded. Without this wait, a test could change
  // the records before the page has read them.
  await student(page, 'Amara').waitFor();
}

/**
 * The text matches as a part of the row, so a first name is enough as long as no other row
 * contains it.
 */
const student = (page: Page, name: string) => page.locator('li', { hasText: name });
const mark = (page: Page, name: string, type: string) =>
  student(page, name).getByRole('button', { name: type });
/** Expects the chosen buttons of a student: "Absent", "Late", or none. */
const markOf = (page: Page, name: string) =>
  expect.poll(() => student(page, name).locator('button[aria-pressed=true]').allInnerTexts());
const tap = (page: Page, name: string) => page.getByRole('button', { name }).click();
/**
 * Turns each absence of the class on that day into one line of text. The join leaves missing
 * values empty, so a late mark without halves and reason becomes "Daniel", four spaces and "Late".
 * The trim removes the spaces that an empty reason and a missing label leave at the end.
 */
const stored = (school: LocalSchool, day = '2026-10-05') =>
  absencesOf(school.schools[0])
    .filter((absence) => absence.day === day && absence.student.batch.id === 11)
    .map(({ student, forenoon, afternoon, reason, label }) =>
      [student.full_name.split(' ')[0], forenoon, afternoon, reason, label?.name].join(' ').trim(),
    );

test('saves the marks of a class and notifies the families', async ({ page, school }) => {
  await openRegister(page, school);
  for (const name of ['Amara', 'Bilal', 'Chloe']) await mark(page, name, 'Absent').click();
  await mark(page, 'Daniel', 'Late').click();
  // Bilal then counts as absent in the forenoon only, which the records show as "true false".
  await student(page, 'Bilal').getByLabel('Afternoon').uncheck();
  await student(page, 'Bilal').getByLabel('Reason').fill('Dentist');

  // The request itself succeeds here, and only the body says that nothing was saved. The app has
  // to read the body as well as the status.
  const refusal = { status: 200, body: { success: false } };
  // Each fault is used up by one save, so three saves fail in three ways and the save after the
  // loop gets through. Only the status 500 brings the general message.
  for (const fault of [{ status: 0 }, { status: 500 }, refusal]) {
    school.faults.add({ path: 'update_attendances', ...fault });
    await tap(page, 'Save');
    await toast(page, fault.status === 500 ? 'Something went wrong' : 'Failed to mark attendance');
  }
  await tap(page, 'Save');
  await toast(page, 'Successfully marked attendance.');
  // The exact list also shows that the three failed attempts left no second absence for a student.
  expect(stored(school)).toEqual([
    'Amara true true',
    'Bilal true false Dentist',
    'Chloe true true',
    'Daniel    Late',
  ]);

  await tap(page, 'Notify');
  const daniel = page.locator('label', { hasText: 'Daniel' });
  await daniel.getByText('Late').waitFor();
  // The teacher leaves the page before the reply, and opens it again.
  const notification = school.faults.hold('send_notification');
  // Only Bilal is chosen for the first notification, so exactly one family counts as notified
  // afterwards.
  await page.locator('label', { hasText: 'Bilal' }).click();
  await tap(page, 'Send Notification');
  await notification.arrived;
  // A dispatched click skips Playwright's wait until the button can be reached, so it also arrives
  // while the request is still pending.
  await page
    .locator('app-notification-status')
    .getByRole('button', { name: 'Back' })
    .dispatchEvent('click');
  await page.locator('app-notification-status').waitFor({ state: 'detached' });
  // The notices open again before the reply is released. The new page therefore has to show the
  // result of a request that the closed page has sent.
  await tap(page, 'Notify');
  notification.release();
  await expect.poll(() => page.getByRole('img', { name: 'Notified' }).count()).toBe(1);
  // Amara, Chloe and Daniel are left. Without Daniel, two more families are notified, which makes
  // three with Bilal's.
  await page.getByLabel('Select All').check();
  await daniel.click();
  await expect.poll(() => page.getByLabel('Select All').isChecked()).toBe(false);
  await tap(page, 'Send Notification');
  await toast(page, 'Sent notification successfully.');
  await expect.poll(() => page.getByRole('img', { name: 'Notified' }).count()).toBe(3);
  // A locator looks for its elements anew at each use, so this one follows the checkboxes through
  // the rest of the test.
  const selected = page.locator('label.row', {
    has: page.getByRole('checkbox', { checked: true }),
  });
  await expect.poll(() => selected.count()).toBe(0);
  // "Select All" leaves out students whose families were notified already.
  await page.getByLabel('Select All').check();
  await expect.poll(() => selected.locator('b').allInnerTexts()).toEqual(['Daniel Walsh']);
  // The server notifies Daniel's family, but its reply gets lost. Chloe's family can be notified again.
  await page.locator('label', { hasText: 'Chloe' }).click();
  // With afterStoring, the school records the notification before the request fails. The page
  // therefore has to show Daniel as the fourth notified student although it got no reply, and it
  // keeps only Chloe selected for another attempt.
  school.faults.add({ path: 'send_notification', status: 0, afterStoring: true });
  await tap(page, 'Send Notification');
  await toast(page, 'Failed to send notification. Please try again.');
  await expect.poll(() => page.getByRole('img', { name: 'Notified' }).count()).toBe(4);
  await expect.poll(() => selected.locator('b').allInnerTexts()).toEqual(['Chloe Moreau']);

  const { access_token, students } = accountOf(school, 'guardian');
  // The test asks the school directly, outside the app, so it has to send the headers for the
  // school, the guardian and the child itself.
  const inbox = await page.request.get('/local/school/api/notifications', {
    headers: {
      'X-Client': 'identity=riverside;',
      Authorization: `Bearer token=${access_token};student_id=${students[0].id};`,
    },
  });
  expect(await inbox.text()).toContain('<b>Amara Okafor</b> absent');
});

test('keeps the marks that a colleague has saved in the meantime', async ({ page, school }) => {
  await openRegister(page, school);
  await mark(page, 'Amara', 'Absent').click();
  const [riverside] = school.schools;
  const bilal = riverside.students.find(({ full_name }) => full_name.startsWith('Bilal'))!;
  // This mark goes straight into the records after the register has loaded, so the page can't know
  // of it until it asks the server again.
  const savedByColleague = markFor(riverside, {
    student: bilal,
    day: '2026-10-05',
    forenoon: true,
    afternoon: true,
    reason: 'Flu',
  });
  savedByColleague.notification_sent = true;

  // Saving loads the register again to find the marks of others. If that fails, the save has to
  // stop: Amara's mark is not in the records yet, but it stays on the page for the next attempt.
  school.faults.add({ path: 'attendance_list', status: 0 });
  await tap(page, 'Save');
  await toast(page, 'Failed to mark attendance');
  expect(stored(school)).toEqual(['Bilal true true Flu']);
  await markOf(page, 'Amara').toEqual(['Absent']);

  await tap(page, 'Save');
  await toast(page, 'Successfully marked attendance.');
  await expect.poll(() => student(page, 'Bilal').getByLabel('Reason').inputValue()).toBe('Flu');
  // The colleague's absence keeps its place, and Amara's comes after it.
  expect(stored(school)).toEqual(['Bilal true true Flu', 'Amara true true']);
  // For an array, toContain compares objects by identity. An equal copy in place of the
  // colleague's absence would fail here, because replacing the record could lose the note that the
  // family was notified.
  expect(absencesOf(riverside), 'the family was notified already').toContain(savedByColleague);
});

test('offers to save unsaved marks before the notices open', async ({ page, school }) => {
  await openRegister(page, school);
  await mark(page, 'Amara', 'Absent').click();
  await tap(page, 'Notify');
  await page.locator('ion-alert').getByText('Attendance has not been saved yet.').waitFor();
  // The search is limited to the alert because the register behind it has a Save button too.
  await page.locator('ion-alert').getByRole('button', { name: 'Save' }).click();
  await page.locator('app-notification-status').getByText('Amara').waitFor();
});

test('shows the mark on the server after each tap, even if requests fail', async ({
  page,
  school,
  requests,
}) => {
  await openRegister(page, school);
  // In the rapid mode, a tap on a mark sends its own request, without the Save button.
  await page.locator('ion-toggle').click();
  await page.getByText('Rapid').waitFor();

  // After a change of the mode, the register only loads when the mark in flight is saved.
  const slowReply = school.faults.hold('rapid_attendance');
  await mark(page, 'Amara', 'Absent').click();
  await slowReply.arrived;
  // The student's other button stays disabled while the request is pending, so two marks of one
  // student can't overtake each other.
  await expect.poll(() => mark(page, 'Amara', 'Late').isDisabled()).toBe(true);
  const isForAttendance = ({ url }: Request) => url.includes('student_attendances');
  // The count is taken before the mode changes, so the slice below holds just the requests that
  // follow.
  const requestCount = requests.filter(isForAttendance).length;
  await page.locator('ion-toggle').click();
  await page.getByText('Normal').waitFor();
  slowReply.release();
  await markOf(page, 'Amara').toEqual(['Absent']);
  // A single GET means that the register was loaded once, and that the change of the mode did not
  // send the mark a second time.
  expect(
    requests
      .filter(isForAttendance)
      .slice(requestCount)
      .map(({ method }) => method),
  ).toEqual(['GET']);
  await page.locator('ion-toggle').click();
  await page.getByText('Rapid').waitFor();
  await markOf(page, 'Amara').toEqual(['Absent']);

  // A tap on the mark that is already chosen removes it with a DELETE request. As this request
  // fails, the server still has the mark, and the button has to stay pressed.
  school.faults.add({ path: 'student_attendances/', method: 'DELETE', status: 500 });
  await mark(page, 'Amara', 'Absent').click();
  await toast(page, 'Failed to mark attendance for 110001.');
  await markOf(page, 'Amara').toEqual(['Absent']);
  // The toast for the next student replaces this one.
  await mark(page, 'Bilal', 'Absent').click();
  await toast(page, 'Successfully marked Bilal');
  // The second tap takes Bilal's mark away again, so that the records can be empty further down.
  await mark(page, 'Bilal', 'Absent').click();
  await toast(page, 'Successfully marked Bilal');
  // The toast about Amara is gone by now, so her row itself has to keep the notice.
  await student(page, 'Amara').getByText('Not saved').waitFor();

  // The app deletes the old mark first. Without a network, it can't load the result of the new one.
  school.faults.add({ path: 'rapid_attendance', status: 0 });
  // The high number of times lets each attempt to load the register fail until the faults are
  // cleared.
  school.faults.add({ path: 'attendance_list', status: 0, times: 99 });
  await mark(page, 'Amara', 'Late').click();
  await markOf(page, 'Amara').toEqual([]);
  // Amara's old mark was deleted, the new one did not arrive, and Bilal's was removed before.
  expect(stored(school)).toEqual([]);
  await student(page, 'Amara').getByText('Not saved').waitFor();
  // Nobody knows the student's mark on the server.
  await back(page, 'app-mark-attendance');
  // Leaving asks for confirmation because a mark is unsettled. Cancel keeps the register open for
  // the next tap.
  await tap(page, 'Cancel');
  school.faults.clear();

  // The server saves the mark, but its reply is lost.
  const lostReply = school.faults.hold('rapid_attendance', { status: 0 });
  await mark(page, 'Amara', 'Late').click();
  await lostReply.arrived;
  const [riverside] = school.schools;
  // The held request ends without a reply, so the test itself writes the mark that the server
  // would have stored.
  markFor(riverside, {
    student: riverside.students[0],
    day: '2026-10-05',
    reason: '',
    label: labelsOf(riverside)[0],
  });
  // The request fails from the app's view. It can report success only after it has found the mark
  // on the server.
  lostReply.release();
  await toast(page, 'Successfully marked Amara Okafor as Late');
  await markOf(page, 'Amara').toEqual(['Late']);
  await expect.poll(() => page.getByText('Not saved').count()).toBe(0);
});

test('a late reply to a tap shows nothing to the next account', async ({
  page,
  school,
  requests,
}) => {
  await openRegister(page, school);
  await page.locator('ion-toggle').click();
  await page.getByText('Rapid').waitFor();
  const lateReply = school.faults.hold('rapid_attendance', { status: 500 });
  await mark(page, 'Amara', 'Absent').click();
  await lateReply.arrived;
  await back(page, 'app-mark-attendance');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('LOG OUT').click();
  await page.locator('ion-alert').getByRole('button', { name: 'OK' }).click();
  await page.getByRole('button', { name: 'Sign in' }).click();
  await signIn(page, 'colleague', 'school');
  // The heading proves that the colleague is signed in before the reply to the teacher's tap is
  // released.
  await page.getByRole('heading', { name: accountOf(school, 'colleague').full_name }).waitFor();
  const requestCount = requests.length;
  // The wait starts before the release, because a response that arrives earlier would be missed.
  const response = page.waitForResponse(/rapid_attendance/);
  lateReply.release();
  await (await response).finished();
  await page.getByRole('tab', { name: 'My Class' }).click();
  await page.locator('page-my-class section').first().waitFor();
  // After a failed tap, the app would load the register again to find the mark. Here this request
  // would run in the colleague's session.
  expect(requests.slice(requestCount).filter(({ url }) => url.includes('attendance_list'))).toEqual(
    [],
  );
  expect(await page.locator('ion-toast').count()).toBe(0);
});

test('never mixes the marks of different days', async ({ page, school, expectedFaults }) => {
  // There is no school on Sunday, and the server refuses such a register.
  expectedFaults.push('status of 422');
  await openRegister(page, school);
  // This gives the register unsaved marks, so a change of the day has to ask first. Cancel keeps
  // the day with its marks, and Discard moves on to Sunday.
  await page.getByLabel('Mark all Absent').check();
  await markOf(page, 'Yusuf').toEqual(['Absent']);
  await tap(page, 'Previous day');
  await tap(page, 'Cancel');
  await page.locator('ion-alert').waitFor({ state: 'detached' });
  await markOf(page, 'Yusuf').toEqual(['Absent']);
  await tap(page, 'Previous day');
  await tap(page, 'Discard');
  await page.getByText('No Timetable').waitFor();

  // From Sunday, the test goes back to Saturday, whose reply is held, and on to Friday, which
  // fails at once. Saturday's reply then arrives while Friday is shown, and must not change the
  // page.
  const saturdayReply = school.faults.hold('date=2026-10-03', { status: 500 });
  school.faults.add({ path: 'date=2026-10-02', status: 500 });
  await tap(page, 'Previous day');
  await saturdayReply.arrived;
  await tap(page, 'Previous day');
  await page.getByText('This could not be loaded.').waitFor();
  saturdayReply.release();
  // Without a loaded register there is nothing to save, so the button stays disabled.
  await expect
    .poll(() => page.locator('send-button ion-button').getAttribute('aria-disabled'))
    .toBe('true');
  await tap(page, 'Try again');
  await student(page, 'Amara').waitFor();
  // The records of Monday are still empty, so the discarded marks were not sent.
  expect(stored(school)).toEqual([]);

  // The teacher leaves Friday during a save. When they return, the register waits for the save.
  await mark(page, 'Amara', 'Absent').click();
  const save = school.faults.hold('update_attendances');
  await tap(page, 'Save');
  await save.arrived;
  // The loader covers the button a moment later.
  await page.getByRole('button', { name: 'Previous day' }).dispatchEvent('click');
  await tap(page, 'Leave');
  // This is Thursday's register, where Friday's mark for Amara must not appear.
  await markOf(page, 'Amara').toEqual([]);
  await tap(page, 'Next day');
  // Only a request from here on counts. If the register had loaded Friday right at the tap, it
  // would show the marks from before the save.
  const loading = page.waitForRequest(/date=2026-10-02/);
  save.release();
  await loading;
  await toast(page, 'Successfully marked attendance.');
  await markOf(page, 'Amara').toEqual(['Absent']);
});

test('finds a lesson by course and class, and saves its marks', async ({
  page,
  school,
  requests,
}) => {
  await beginOnMonday(page);
  const science = school.schools[0].batches[3];
  // Looks for a Monday lesson with exactly one subject and a teacher, so that the chosen subject
  // leads to one definite lesson.
  const { subjects, class_timing_id } = science.timetable.find(
    ({ weekday, subjects }) =>
      weekday === 1 && subjects.length === 1 && subjects[0].teachers.length,
  )!;
  const choose = async (field: string, option: string) => {
    await page.locator('ion-select', { has: page.getByText(field, { exact: true }) }).click();
    await page.locator('ion-popover').getByText(option, { exact: true }).click();
    // An open popover would cover the next field, so the helper waits until it is gone.
    await page.locator('ion-popover').waitFor({ state: 'detached' });
  };
  const profile = school.faults.hold('api/employees/me.json');
  await openSignedIn(page, school, 'admin');
  await page.getByRole('link', { name: 'Attendance' }).click();
  const noBatches = { success: true, batches: null };
  // The reply reports success but has null in place of a list. The page has to treat this like a
  // course without classes.
  school.faults.add({ path: 'api/batches/?', status: 200, body: noBatches });
  await choose('Course', 'Grade 5');
  await page.getByText('This course has no batches.').waitFor();
  await choose('Course', 'Grade 11');
  await choose('Batch', 'A');
  await tap(page, 'Mark Attendance');
  await page.locator('app-mark-attendance').getByText('No Students').waitFor();
  await back(page, 'app-mark-attendance');
  await choose('Course', 'Grade 10');
  // The new course drops the class that was chosen for the old one, so the app asks for a class
  // first.
  await tap(page, 'Mark Attendance');
  await page.getByText('Please select a batch.').waitFor();
  await choose('Batch', science.name);
  await choose('Subject', subjects[0].name);
  await tap(page, 'Mark Attendance');
  await page.locator('page-subjects-list h2').first().waitFor();
  // Right after the sign-in, the app doesn't know yet that the user is the administrator.
  profile.release();
  await page.locator('page-subjects-list').getByRole('button', { name: 'MARK' }).click();
  await mark(page, 'Aiko', 'Absent').click();
  await tap(page, 'Save');
  await toast(page, 'Successfully marked attendance.');
  // The last POST request is the save. It has to name the lesson and the subject, not just the
  // class and the day. Further fields in the body are ignored.
  expect(await requests.findLast(({ method }) => method === 'POST')!.json()).toMatchObject({
    class_timing_id,
    subject_id: subjects[0].id,
    batch_id: science.id,
    date: '2026-10-05',
  });
});
