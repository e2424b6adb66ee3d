import type { Page } from 'playwright-core';
import { gateRecordsOf } from '../local-school/records/gate.ts';
import { address, expect, openSignedIn, test, type LocalSchool } from './fixtures.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const tab = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });
const rows = (page: Page) => page.locator('page-gate-management li');
const toast = (page: Page, text: string) =>
  page.locator('ion-toast').getByText(text).last().waitFor({ state: 'attached' });

const recordsAt = (school: LocalSchool) => gateRecordsOf(school.schools[0]);

/** Opens a record as a push does. */
async function openRecord(page: Page, school: LocalSchool, who: string, state: object) {
  await page.addInitScript((state) => history.replaceState(state, ''), state);
  await openSignedIn(page, school, who, '/user-details');
}

test('every pass comes once, also when a page fails', async ({ page, school }) => {
  school.faults.add({ path: 'gate_passes?page=3', status: 500 });
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'Gate Pass').click();
  await rows(page).first().waitFor();
  const { length } = recordsAt(school).gate_pass;
  const again = button(page, 'Try again');
  while ((await rows(page).count()) < length) {
    await page.locator('list-end').scrollIntoViewIfNeeded();
    if (await again.count()) await again.click();
  }
  expect(await rows(page).count()).toBe(length);
});

test('a list that fails keeps its tab, and the others work', async ({ page, school }) => {
  school.faults.add({ path: 'api/user_entry_logs', status: 500 });
  await openSignedIn(page, school, 'gate', '/gate-management');
  await button(page, 'Try again').waitFor();
  await tab(page, 'User Visit').click();
  await rows(page).first().waitFor();
  await tab(page, 'User Entry').click();
  await button(page, 'Try again').click();
  await rows(page).first().waitFor();
});

test('the return of a pupil completes his pass', async ({ page, school }) => {
  await openSignedIn(page, school, 'gate', '/gate-management');
  await tab(page, 'Gate Pass').click();
  const [pass] = recordsAt(school).gate_pass;
  await rows(page).first().getByText('Return Pending').waitFor();
  await rows(page).first().click();
  await page.locator('page-user-details').getByText('Time In').last().waitFor();
  await button(page, 'Submit').click();
  await rows(page).first().getByText('Completed').waitFor();
  expect(pass.values['time_in']).toMatch(/^\d\d:\d\d$/);
});

test('whoever is visited approves, unless another one was quicker', async ({ page, school }) => {
  const visit = recordsAt(school).visitor_record.find(
    ({ visitee, status }) => visitee?.full_name === 'Tomas Berg' && status === 'pending',
  )!;
  await openRecord(page, school, 'teacher', { id: visit.id, type: 'userVisit' });
  await button(page, 'Approve').waitFor();
  visit.status = 'denied';
  await button(page, 'Approve').click();
  await button(page, 'OK').click();
  await toast(page, 'This visit has been answered.');
  expect(address(page)).toBe('/user-details');

  visit.status = 'pending';
  await button(page, 'Approve').click();
  await button(page, 'OK').click();
  await expect.poll(() => address(page)).toBe('/gate-management');
  expect(visit.status).toBe('approved');
});

test('a record that is not for his eyes tells a teacher so, and closes', async ({
  page,
  school,
}) => {
  await openRecord(page, school, 'teacher', { id: 1, type: 'gatePass' });
  await toast(page, 'Permission Denied');
  await expect.poll(() => address(page)).toBe('/gate-management');
});
