import type { Page } from 'playwright-core';
import { expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';

/** A Wednesday with school. */
const openAnalytics = async (page: Page, school: LocalSchool) => {
  await setClock(page, new Date(2026, 9, 7, 11, 0));
  await openSignedIn(page, school, 'admin', '/admin-reports');
};
const tab = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });
const chip = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const total = (page: Page) => page.locator('chart-card dd').first();

test('the total, the days and the chart are those of the chip that was tapped last', async ({
  page,
  school,
}) => {
  await openAnalytics(page, school);
  await tab(page, 'Fee').click();
  await page.getByText(/All modes \d/).waitFor();
  const late = school.faults.hold('date_range=7');
  await chip(page, '7 Days').click();
  await late.asked;
  expect(await total(page).innerText()).toBe('–');
  await chip(page, '30 Days').click();
  await expect.poll(() => total(page).innerText()).not.toBe('–');
  const ofMonth = await total(page).innerText();
  late.release();
  await page.getByText('07 Sep 26 - 07 Oct 26').waitFor();
  expect(await total(page).innerText()).toBe(ofMonth);
});
