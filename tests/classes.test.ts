/*
 * Follows teachers, students and guardians through the pages around their classes: the class tab,
 * timetables, student lists, subjects and attendance. Many tests let time pass while a page stays
 * open, and then expect it to show the current day or lesson. For this they move two clocks by the
 * same amount, the one of the test process and, where needed, the one in the browser page. Other
 * tests let requests fail and check that a retry works or that the old content stays. The helpers
 * at the top look only at the page in front, because Ionic keeps the earlier pages in the
 * document.
 */
import type { Page } from 'playwright-core';
import { vi } from 'vitest';
import { absencesOf, mark } from '../local-school/records/attendance.ts';
import { accountOf, expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';
import { tab } from './screen.ts';

/**
 * Hidden pages carry the class ion-page-hidden. During a transition two pages can be visible, and
 * the last one is the newer.
 */
const shown = (page: Page) => page.locator('.ion-page:not(.ion-page-hidden) ion-content').last();
const tap = (page: Page, text: string) =>
  shown(page).getByText(text, { exact: true }).first().click();
/**
 * Reads the texts once, without waiting, so callers poll unless the page is known to be complete.
 */
const texts = (page: Page, selector: string) => shown(page).locator(selector).allInnerTexts();
/**
 * Earlier pages may still have their own Back button in the document, so the last one is used.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Back' }).last().click();

/** Opens the class tab on a Monday, in the first lesson. */
async function openClass(page: Page, school: LocalSchool, account: string) {
  // The first lesson lasts from 08:15 to 09:00, so 08:30 lies within it.
  await setClock(page, new Date(2026, 9, 5, 8, 30));
  await openSignedIn(page, school, account);
  await page.getByRole('tab', { name: 'My Class' }).click();
  await page.getByRole('heading', { name: 'My Class' }).waitFor();
}

const monday = new Date(2026, 9, 5, 8, 30);
const tuesday = new Date(2026, 9, 6, 8, 30);
const card = (page: Page, batch: string) =>
  page.locator('page-my-class section', { hasText: batch });

test('opens the register of today, even if the app is open since yesterday', async ({
  page,
  school,
  requests,
}) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'teacher', '/tabs/my-class');
  await card(page, 'Grade 5 - A').getByText('Batch Tutor').waitFor();
  // This moves the clock of the test process. The page has its own clock, which the next step
  // moves by the same 24 hours.
  vi.setSystemTime(tuesday);
  await page.evaluate(() => {
    // The function from before is kept and called by the new one. Without this copy, the new
    // function would call itself without end.
    const { now } = Date;
    Date.now = () => now() + 24 * 60 * 60 * 1000;
  });
  await card(page, 'Grade 5 - A').getByRole('button', { name: 'Attendance' }).click();
  await page.locator('li', { hasText: 'Amara Okafor' }).waitFor();
  const registerRequests = requests.filter(({ url }) => url.includes('attendance_list'));
  // The check would also pass for an empty list, so the wait for Amara's row before it matters: it
  // shows that a register was loaded.
  expect(registerRequests.every(({ url }) => url.includes('date=2026-10-06'))).toBe(true);
});

// The two accounts see different pages, which write the times with "to" and "TO".
test.for([
  { account: 'teacher', joint: 'to' },
  { account: 'student', joint: 'TO' },
])(
  'shows the current lesson when the $account returns to the app',
  async ({ account, joint }, { page, school }) => {
    await openClass(page, school, account);
    await shown(page).getByText(`08:15 AM ${joint} 09:00 AM`).first().waitFor();
    // At 09:30 the lesson from 09:10 to 09:55 is running. The event below tells the app that the
    // user has come back to it.
    vi.setSystemTime(new Date(2026, 9, 5, 9, 30));
    await page.evaluate(() => {
      const { now } = Date;
      Date.now = () => now() + 60 * 60 * 1000;
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await shown(page).getByText(`09:10 AM ${joint} 09:55 AM`).first().waitFor();
  },
);

test('renews a timetable that is open since an hour ago, and keeps the chosen day', async ({
  page,
  school,
}) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'student', '/timetable');
  // Thursday differs from the current Monday, so the end of the test can tell a kept choice from a
  // return to today.
  await tab(page, 'Thursday').click();
  const lesson = page.locator('page-timetable li').first();
  await lesson.waitFor();

  // The first renewal fails. The lessons loaded before have to stay, with a notice that they are
  // not up to date.
  school.faults.add({ path: 'timetables.json', status: 500 });
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 60 * 60 * 1000;
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const notice = page.getByText('This could not be updated.');
  await notice.waitFor();

  // The next return tries again, even if it comes at once.
  const reply = school.faults.hold('timetables.json');
  // The clock has not moved since the failed attempt. The app must not count that attempt as a
  // renewal, or it would send no request here.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await reply.arrived;
  // The old lessons stay visible while the new ones are on their way.
  expect(await lesson.isVisible()).toBe(true);
  reply.release();
  await notice.waitFor({ state: 'detached' });
  await expect
    .poll(() => tab(page, 'Thursday').getAttribute('class'))
    .toContain('segment-button-checked');
});

test('returns to the same class in a long list', async ({ page, school }) => {
  const { batches } = school.schools[0];
  // The copies share everything with the first class except the id, from 900 to 924, and the name.
  // They make the list longer than one page of replies.
  const choirs = Array.from({ length: 25 }, (_, index) => ({
    ...batches[0],
    id: 900 + index,
    full_name: `Choir ${index + 1}`,
  }));
  batches.push(...choirs);
  await setClock(page, monday);
  await openSignedIn(page, school, 'teacher', '/tabs/my-class');
  const last = card(page, 'Choir 25');
  // Each attempt scrolls to the end of the list, which makes the app load the next page, until the
  // last class appears.
  await expect
    .poll(async () => {
      await page.locator('page-my-class list-end').scrollIntoViewIfNeeded();
      return last.count();
    })
    .toBe(1);
  await last.getByRole('button', { name: 'Timetable' }).click();
  await page.locator('page-timetable').getByRole('tab').first().waitFor();

  // Going back starts a reload with the first page of the list. Holding it lets the test see the
  // busy state before the reply arrives.
  const reload = school.faults.hold('batches?page=1');
  await back(page);
  const isBusy = (busy: boolean) =>
    page.locator(`page-my-class refresh-button > [aria-busy="${busy}"]`).waitFor();
  await isBusy(true);
  await reload.arrived;
  reload.release();
  await isBusy(false);
  // The last class is still there after the reload, so the list was not cut down to its first
  // page.
  await expect.poll(() => last.count()).toBe(1);
});

test('finds a student in a large class, and opens their profile', async ({ page, school }) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'teacher', '/tabs/my-class');
  await card(page, 'Grade 7').getByRole('button', { name: 'Students' }).click();
  // The last student of the class comes on a late page of the list, so the search has to load the
  // pages before it can find the name.
  const last = school.schools[0].students.findLast(({ batch }) =>
    batch.full_name.startsWith('Grade 7'),
  )!;
  const list = page.locator('page-students');
  // While one page is missing, the app can't know that the student doesn't exist. It has to offer
  // another attempt and not say "Student not found".
  school.faults.add({ path: 'students.json?page=3', status: 0 });
  await list.getByRole('searchbox', { name: 'Search', exact: true }).fill(last.full_name);
  await expect.poll(() => list.getByText('Student not found').count()).toBe(0);
  await list.getByRole('button', { name: 'Try again' }).click();
  await list.getByText(last.full_name).click();
  await page.locator('page-my-profile').getByText(last.full_name).first().waitFor();
});

test('shows guardians the lessons of today and the subjects of the chosen child', async ({
  page,
  school,
}) => {
  await setClock(page, tuesday);
  await openSignedIn(page, school, 'guardian', '/timetable');
  const lessons = page.locator('page-timetable');
  await lessons.getByRole('tab', { name: 'Tuesday', selected: true }).waitFor();
  const [child] = accountOf(school, 'guardian').students;
  // Weekday 2 is Tuesday, the day that the clock was set to.
  const lesson = child.batch.timetable.find(({ weekday }) => weekday === 2)!;
  await lessons.getByText(lesson.subject_name).first().waitFor();

  school.faults.add({ path: 'subjects', status: 500 });
  // This loads the whole app again, so the subjects can't come from what the timetable page has in
  // memory.
  await page.goto('/subjects');
  await page.getByRole('button', { name: 'Try again' }).click();
  for (const { name } of child.batch.subjects.slice(0, 3))
    await page.locator('page-subjects').getByText(name, { exact: true }).waitFor();
});

test('shows the missed lessons with their reasons, also after failed requests', async ({
  page,
  school,
}) => {
  const [student] = accountOf(school, 'student').students;
  // All absences of the student get the same reason, so it doesn't matter which one is opened
  // first below.
  for (const absence of absencesOf(school.schools[0]))
    if (absence.student === student) absence.reason = 'Stayed at the sea';
  // The status is 200, but the body reports a failure. The page has to offer another attempt here,
  // just as after the status 500 further down.
  school.faults.add({ path: 'reports.json', status: 200, body: { success: false } });
  await openSignedIn(page, school, 'student', '/student-attendance');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Total Working Hours').waitFor();
  school.faults.add({ path: 'reports.json', status: 500 });
  await page.getByText('Leaves', { exact: true }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Absent :').first().click();
  await page.getByText('Reason : Stayed at the sea').first().waitFor();
});

test('shows guardians today’s absence if the page is open since yesterday', async ({
  page,
  school,
}) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'guardian', '/student-attendance');
  await page.getByText('Leaves', { exact: true }).click();
  await page.getByText('Reason :').first().waitFor();
  const [student] = accountOf(school, 'guardian').students;
  const absence = {
    student,
    day: '2026-10-06',
    reason: 'Missing',
    forenoon: true,
    afternoon: true,
  };
  // The absence is added after the page has shown its list, so it can appear only if the page
  // loads the list again.
  mark(school.schools[0], absence);
  vi.setSystemTime(tuesday);
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 24 * 60 * 60 * 1000;
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await page.getByText('Reason : Missing').waitFor();
});

test('lets a teacher choose the lesson if a class has a register for each lesson', async ({
  page,
  school,
}) => {
  // The colleague's class has a register for each lesson, so the button leads to a list of lessons
  // and not straight to the students.
  await openClass(page, school, 'colleague');
  await tap(page, 'Attendance');
  await page.locator('page-subjects-list').getByText('MARK').first().waitFor();
});

test('shows that loading the classes has failed, and keeps them after a failed refresh', async ({
  page,
  school,
}) => {
  // Here no classes have been loaded yet, so the failure takes the place of the list. After the
  // failed refresh below, the list stays and a notice is added.
  school.faults.add({ path: 'employees/batches', status: 500 });
  await openClass(page, school, 'teacher');
  await tap(page, 'Try again');
  await shown(page).getByText('Grade 5 - A').waitFor();
  // Only the first page fails. A request for the next page may still be in flight.
  school.faults.add({ path: 'employees/batches?page=1', status: 0 });
  await page.getByRole('button', { name: 'Refresh' }).last().click();
  await shown(page).getByText('This could not be updated.').waitFor();
  await expect.poll(() => texts(page, 'h2')).toContain('Grade 5 - A');
});

test('shows a student their attendance, their subjects and the lessons of today', async ({
  page,
  school,
}) => {
  // The student taps before the reply for home arrives. This reply contains the links that are active.
  const homeReply = school.faults.hold('students/dashboard');
  await openClass(page, school, 'student');
  await shown(page).getByText('08:15 AM TO 09:00 AM').waitFor();
  homeReply.release();
  // Matches a whole percentage such as 95% as well as one with decimals such as 87.5%.
  await shown(page)
    .getByText(/^\d+(\.\d+)?%$/)
    .waitFor();
  await shown(page).getByRole('button', { name: 'My Subjects' }).click();
  // French and art are electives. The student takes one of them.
  await expect.poll(() => texts(page, 'subject-card h2')).toHaveLength(8);
  await shown(page).getByText('No teachers assigned').waitFor();
  await back(page);

  await shown(page).getByRole('button', { name: 'Timetable' }).click();
  const day = page.locator('page-timetable ion-segment-button.segment-button-checked');
  await expect.poll(() => day.innerText()).toBe('Monday');
  // This name hides the date of the same name at the top of the file. It holds the texts of
  // Monday's lessons, which Tuesday's must differ from.
  const monday = await texts(page, '.lesson');
  expect(monday).toHaveLength(6);
  await page.locator('page-timetable').getByText('Tuesday').click();
  // The lessons change a moment after the tap, so the texts are polled until they differ.
  await expect.poll(() => texts(page, '.lesson')).not.toEqual(monday);
});
