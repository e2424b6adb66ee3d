import type { Page } from 'playwright-core';
import { assignmentsOf } from '../local-school/records/assignments.ts';
import { expect, openSignedIn, test } from './fixtures.ts';
import { button } from './screen.ts';

const radio = (page: Page, name: string) => page.getByRole('radio', { name });
const cards = (page: Page) => page.locator('page-assignments ion-item-sliding');

async function apply(page: Page) {
  await button(page, 'APPLY').click();
  await page.locator('page-filter').waitFor({ state: 'detached' });
}

test('filters the list of a student, and keeps the filter until the student clears it', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'student', '/assignments');
  await cards(page).first().waitFor();
  await button(page, 'Filters').click();
  await expect.poll(() => button(page, 'Status').count()).toBe(0);
  await button(page, 'Submission Type').click();
  await radio(page, 'Online').click();
  await button(page, 'Status').click();
  await radio(page, 'Rejected').click();
  await apply(page);
  await expect.poll(() => cards(page).filter({ hasNotText: 'Rejected' }).count()).toBe(0);
  await cards(page).first().waitFor();

  await button(page, 'Filters').click();
  await button(page, 'Status').click();
  await expect.poll(() => radio(page, 'Rejected').isChecked()).toBe(true);
  await button(page, 'CLEAR FILTERS').click();
  await cards(page).filter({ hasNotText: 'Rejected' }).first().waitFor();
  await button(page, 'Filters').click();
  await expect.poll(() => button(page, 'APPLY').isDisabled()).toBe(true);
});

test('shows the log of one student for the assignments of a subject', async ({
  page,
  school,
  requests,
}) => {
  const privileges = school.faults.hold('api/assignments?');
  await openSignedIn(page, school, 'teacher', '/assignmentLogs');
  const logs = page.locator('page-assignment-logs li');
  await logs.first().waitFor();
  // Without the privileges, the filter wouldn't offer all classes.
  expect(await button(page, 'Filters').isDisabled()).toBe(true);
  privileges.release();
  await button(page, 'Filters').click();
  await page.locator('page-filter ion-select').click();
  await radio(page, 'Grade 10').click();
  school.faults.add({ path: 'api/assignments?page=1&scope=all', status: 500 });
  await radio(page, 'Physics').click();
  await button(page, 'Assignment').click();
  await button(page, 'Try again').click();
  await radio(page, 'Build a model').click();
  await radio(page, 'All').first().click();
  const oldReply = school.faults.hold('api/assignment_logs');
  await apply(page);
  await oldReply.arrived;

  const student = page.locator('page-assignment-logs ion-select');
  await student.click();
  await radio(page, 'Bruno Costa').click();
  await expect.poll(() => logs.count()).toBeGreaterThan(0);
  oldReply.release();
  const [physics] = assignmentsOf(school.schools[0]).filter(
    ({ subject, batch }) => subject.name === 'Physics' && batch.full_name.startsWith('Grade 10'),
  );
  const lastUrl = () => new URL(requests.findLast(({ url }) => /assignment_logs/.test(url))!.url);
  expect(lastUrl().searchParams.get('subject_id')).toBe(String(physics.subject.id));
  await expect.poll(() => logs.filter({ hasNotText: 'Bruno Costa' }).count()).toBe(0);

  // If the stored assignment no longer exists, the filter no longer sends it.
  await button(page, 'Filters').click();
  await button(page, 'Assignment').click();
  await radio(page, 'Build a model').click();
  await apply(page);
  await expect.poll(() => lastUrl().searchParams.has('assignment_id')).toBe(true);
  const all = assignmentsOf(school.schools[0]);
  const isModel = (assignment: (typeof all)[number]) =>
    assignment.subject === physics.subject && assignment.title === 'Build a model';
  all.splice(all.findIndex(isModel), 1);
  await button(page, 'Filters').click();
  await button(page, 'Assignment').click();
  await expect.poll(() => radio(page, 'All').first().isChecked()).toBe(true);
  await apply(page);
  await expect.poll(() => lastUrl().searchParams.has('assignment_id')).toBe(false);

  const hasStoredFilter = () =>
    page.evaluate(() => Object.keys(localStorage).join().includes('_log_'));
  await expect.poll(hasStoredFilter).toBe(true);
  await page.locator('page-assignment-logs').getByRole('button', { name: 'Back' }).click();
  await expect.poll(hasStoredFilter).toBe(false);
});

test('shows the statistics for the year and the filter that were chosen last', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'admin', '/assignment-reports');
  const totals = page.locator('assignment-reports-overview dd');
  await expect.poll(() => totals.first().innerText()).toMatch(/^[1-9]/);
  const totalsOfThisYear = await totals.allInnerTexts();
  const year = page.locator('year-figures ion-select');
  const choose = async (index: number) => {
    await year.click();
    await page.getByRole('radio').nth(index).click();
    await page.locator('ion-popover').waitFor({ state: 'detached' });
  };
  const oldReply = school.faults.hold('statistics_type=overview');
  await choose(0);
  await oldReply.arrived;
  await expect.poll(() => totals.count()).toBe(0);
  await choose(1);
  await expect.poll(() => totals.allInnerTexts()).toEqual(totalsOfThisYear);
  oldReply.release();

  await page.locator('ion-segment-button', { hasText: 'Graph View' }).click();
  await page.getByText('Last 7 days').waitFor();
  await button(page, 'Filters').click();
  await button(page, 'Employee').click();
  await page.locator('employee-select ion-select').click();
  await radio(page, 'Science').click();
  school.faults.add({ path: 'statistics_type=graph', status: 500 });
  await radio(page, 'Tomas Berg').click();
  await button(page, 'Date range').click();
  await radio(page, '30 days').click();
  await apply(page);
  await button(page, 'Try again').click();
  await page.getByText('Last 30 days').waitFor();
  const published = page.locator('app-chart li', { hasText: /Published [1-9]/ });
  await expect.poll(() => published.count()).toBeGreaterThan(0);
});
