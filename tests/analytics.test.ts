import type { Locator, Page } from 'playwright-core';
import { expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';
import { back, tab, toast } from './screen.ts';

/** Opens the statistics on a Wednesday with lessons. */
const openAnalytics = async (page: Page, school: LocalSchool) => {
  await setClock(page, new Date(2026, 9, 7, 11, 0));
  await openSignedIn(page, school, 'admin', '/admin-reports');
};
const chip = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const total = (page: Page) => page.locator('chart-card dd').first();

/** Taps one or two days in the date picker, and applies them. */
async function pickDays(page: Page, ...days: string[]) {
  for (const day of days) await page.getByRole('button', { name: day, exact: true }).click();
  await page.getByRole('button', { name: 'Apply', exact: true }).click();
}

async function choose(page: Page, list: Locator, entry: string) {
  await list.click();
  await page.getByRole('radio', { name: entry }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await page.locator('ion-alert').waitFor({ state: 'detached' });
}

/** The number before or after a word: "Absent: 4" on one page, "4" above "Absent" on another. */
const count = async (page: Page, where: string, word: string) =>
  /\d+/.exec(await page.locator(where).filter({ hasText: word }).last().innerText())?.[0];

test('passes the day and the batch to the report, also after a day without school', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('date=04%2F10%2F2026');
  await openAnalytics(page, school);
  const panel = page.locator('attendance-panel').first();
  await choose(page, panel.locator('ion-select'), 'Grade 5 - A');
  await panel.locator('.name', { hasText: 'Grade 5 - A' }).waitFor();

  // A Sunday.
  await panel.locator('date-field button').click();
  await pickDays(page, 'October 4');
  await panel.getByText('No data found').waitFor();
  await panel.getByText('04/10/2026').click();
  await pickDays(page, 'October 6');
  await panel.getByText('Yesterday').waitFor();
  await expect
    .poll(() => count(page, 'attendance-panel:first-of-type dl > div', 'Absent'))
    .toMatch(/./);
  const absent = await count(page, 'attendance-panel:first-of-type dl > div', 'Absent');

  await panel.getByText('Reports').click();
  await page.getByText('06/10/2026').waitFor();
  await expect.poll(() => count(page, '.counts span', 'Absent')).toBe(absent);
  await expect
    .poll(() => page.locator('page-absentee-report .select-text').innerText())
    .toBe('Grade 5 - A');
});

test('shows the total and the days of the chip that was tapped last', async ({ page, school }) => {
  await openAnalytics(page, school);
  await tab(page, 'Fee').click();
  await page.getByText(/All modes \d/).waitFor();
  const weekReply = school.faults.hold('date_range=7');
  await chip(page, '7 Days').click();
  await weekReply.arrived;
  await expect.poll(() => total(page).innerText()).toBe('–');
  await chip(page, '30 Days').click();
  await expect.poll(() => total(page).innerText()).not.toBe('–');
  const totalOfMonth = await total(page).innerText();
  weekReply.release();
  await page.getByText('07 Sep 26 - 07 Oct 26').waitFor();
  await expect.poll(() => total(page).innerText()).toBe(totalOfMonth);
});

test('opens the fee report, and from there the payments of a student', async ({ page, school }) => {
  await openAnalytics(page, school);
  await tab(page, 'Fee').click();
  await page.getByText(/All modes \d/).waitFor();
  const collected = await total(page).innerText();
  await page.locator('chart-card').getByRole('button', { name: 'Reports' }).click();
  const report = page.locator('page-collected-fee-report');
  await report.getByText(collected).waitFor();

  const shownPage = report.locator('[aria-current]').first();
  const names = () => report.locator('.td-name').allInnerTexts();
  await report.locator('.td-name').first().waitFor();
  const first = await names();
  school.faults.add({ path: 'page=3', status: 500 });
  await report.getByRole('button', { name: 'page 3' }).first().click();
  await toast(page, 'Something went wrong');
  expect([await shownPage.innerText(), await names()]).toEqual(['1', first]);
  await report.getByRole('button', { name: 'page 3' }).first().click();
  await expect.poll(names).not.toEqual(first);
  await expect.poll(() => shownPage.innerText()).toBe('3');

  const [name] = await names();
  await report.getByText(name).click();
  const payments = page.locator('page-student-wise-report');
  await payments.getByText(name).waitFor();
  await expect.poll(() => payments.locator('.td-amount').first().innerText()).toBe('240.00');

  await back(page, 'page-student-wise-report');
  await report.getByRole('button', { name: first[0] }).press('Enter');
  await payments.getByText(first[0]).waitFor();
});

test('shows the income report for the chosen account and days', async ({
  page,
  school,
  requests,
}) => {
  await openAnalytics(page, school);
  await tab(page, 'Income').click();
  await chip(page, '7 Days').click();
  await choose(page, page.locator('ion-select'), 'School fees');
  await expect.poll(() => requests.map(({ url }) => url).join()).toContain('fee_account_id=41');
  await page.locator('chart-card').getByRole('button', { name: 'Reports' }).click();
  const report = page.locator('page-income-report');
  const grandTotal = report.locator('.grouping', { hasText: 'Grand Total' });
  await grandTotal.waitFor();

  await report.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('button', { name: /Date Range/ }).click();
  await pickDays(page, 'September 7', 'September 11');
  await page.getByRole('button', { name: 'APPLY', exact: true }).click();
  await report.getByText('07/09/26 to 11/09/26').waitFor();
  await grandTotal.waitFor();
  await expect.poll(() => report.getByText('School fees').count()).toBe(1);
  const { searchParams } = new URL(requests.findLast(({ url }) => url.includes('finance'))!.url);
  expect(Object.fromEntries(searchParams)).toEqual({
    report_type: 'report',
    start_date: '07/09/2026',
    end_date: '11/09/2026',
    fee_account_id: '41',
  });
});

test('keeps the filter of each admissions tab, even if a list in the filter fails to load', async ({
  page,
  school,
}) => {
  await openAnalytics(page, school);
  await tab(page, 'Admissions').click();
  await page.locator('chart-card').getByRole('button', { name: 'Reports' }).click();
  const report = page.locator('page-admission-report');
  const number = () => report.locator('.counts b').innerText();
  await expect.poll(number).toMatch(/\d/);
  const all = await number();
  const openFilter = () => report.getByRole('button', { name: 'Filters' }).click();
  await openFilter();
  await choose(page, page.locator('ion-select', { hasText: 'Enquiry Stage' }), 'Contacted');
  await page.getByRole('button', { name: 'APPLY', exact: true }).click();
  await expect.poll(number).not.toMatch(new RegExp(`^(${all}|–)$`));
  const contacted = await number();

  school.faults.add({ path: 'applicant_enquiry_stages', status: 422, body: { error: 'Closed.' } });
  await openFilter();
  await toast(page, 'Closed.');
  await page.getByText('Enquiry Stage: This could not be loaded.').waitFor();
  await page.getByRole('button', { name: 'APPLY', exact: true }).click();
  await report.locator('.td-status-reject').first().waitFor();
  await expect.poll(number).toBe(contacted);

  await tab(report, 'Admissions').click();
  await report.getByText(/\d admissions/).waitFor();
  await tab(report, 'Enquiries').click();
  await expect.poll(number).toBe(contacted);
  await openFilter();
  await page.getByRole('button', { name: 'Clear Filters' }).click();
  await page.getByRole('button', { name: 'APPLY', exact: true }).click();
  await expect.poll(number).toBe(all);
});

test('keeps the choices in the applicants filter while the lists of another year load', async ({
  page,
  school,
  requests,
}) => {
  await openAnalytics(page, school);
  await tab(page, 'Admissions').click();
  await page.locator('chart-card').getByRole('button', { name: 'Reports' }).click();
  const report = page.locator('page-admission-report');
  await tab(report, 'Applicants').click();
  await report.getByText(/\d applicants/).waitFor();
  await report.getByRole('button', { name: 'Filters' }).click();
  const year = page.locator('ion-select', { hasText: 'Academic Year' });
  const course = page.locator('ion-select', { hasText: 'Registration Courses' });
  await choose(page, page.locator('ion-select', { hasText: 'Application Status' }), 'pending');
  await year.click();
  // The courses of this year have other ids.
  await page.getByRole('radio').last().click();
  const coursesOfYear = school.faults.hold('registration_courses?academic_year_id');
  const statusesOfYear = school.faults.hold('application_status?academic_year_id');
  await page.getByRole('button', { name: 'OK' }).click();
  await coursesOfYear.arrived;
  await course.getByText('Loading...').waitFor();
  coursesOfYear.release();
  await choose(page, course, 'Grade 8');
  const apply = page.getByRole('button', { name: 'APPLY', exact: true });
  expect(await apply.isDisabled()).toBe(true);
  statusesOfYear.release();
  await choose(page, year, 'Select');
  await apply.click();
  const lastFilter = () =>
    new URL(requests.findLast(({ url }) => /applicants/.test(url))!.url).search;
  await expect.poll(lastFilter).toMatch(/application_status_id=\d+&registration_course_id=\d+$/);
  expect(lastFilter()).not.toContain('academic_year_id');
});

test('reloads all failed parts of the attendance tab with one "Try again"', async ({
  page,
  school,
}) => {
  const paths = [
    'api/batches',
    'employee_departments',
    'student_attendance',
    'employee_attendance',
  ];
  for (const path of paths) school.faults.add({ path, status: 0 });
  let failed = 0;
  // The browser can also cancel the school's default logo when the real one replaces it.
  page.on('requestfailed', (request) => {
    if (request.url().includes('/api/')) failed++;
  });
  await openAnalytics(page, school);
  const retry = page.getByRole('button', { name: 'Try again' });
  await retry.waitFor();
  await expect.poll(() => failed).toBe(paths.length);
  await expect.poll(() => retry.count()).toBe(1);
  await retry.click();
  for (const panel of await page.locator('attendance-panel').all())
    await expect.poll(() => panel.locator('dd').allInnerTexts()).not.toContain('–');
  await choose(page, page.locator('ion-select').first(), 'Grade 5 - A');
  await expect.poll(() => retry.count()).toBe(0);
});

test('names the year in an income report that opens before its card has loaded', async ({
  page,
  school,
}) => {
  await openAnalytics(page, school);
  const cardReply = school.faults.hold('analytics/income_and_expenses');
  await tab(page, 'Income').click();
  await cardReply.arrived;
  await page.locator('chart-card').getByRole('button', { name: 'Reports' }).click();
  await page.locator('page-income-report').getByText('Date Range: FY').waitFor();
  cardReply.release();
});

test('translates the legends to Arabic, and puts a space between currency and amount', async ({
  page,
  school,
}) => {
  await setClock(page, new Date(2026, 9, 7, 11, 0));
  await openSignedIn(page, school, 'admin@alnoor', '/admin-reports');
  const legend = () => page.locator('range-chart .legend button').allInnerTexts();
  await tab(page, 'الدخل').click();
  await expect.poll(legend).toEqual(expect.arrayContaining(['الدخل', 'المصروفات']));
  await expect.poll(() => total(page).innerText()).toMatch(/^ر\.س\s\d+$/);
  await tab(page, 'الرسوم').click();
  await expect.poll(legend).toContain('نقدًا');
});
