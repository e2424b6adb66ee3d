import type { Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import { expect, openSignedIn, test } from './fixtures.ts';

const courses = (page: Page) => page.locator('page-learning ion-card');

async function openCourses(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).first().click();
  await page.locator('ion-menu').getByText('Learn', { exact: true }).click();
  await courses(page).first().waitFor();
}

/** As long as a night, for the service; the phone does not look at the time. */
function letTokensEnd(): void {
  vi.setSystemTime(Date.now() + 12 * 3_600_000);
  onTestFinished(() => void vi.useRealTimers());
}

test('the next morning, the courses are there without a tap', async ({
  page,
  school,
  requests,
  expectedFaults,
}) => {
  expectedFaults.push('401');
  await openSignedIn(page, school, 'student');
  await openCourses(page);

  letTokensEnd();
  await page.reload();
  await courses(page).first().waitFor();
  expect(requests.filter(({ url }) => url.includes('app_login')).length).toBe(1);

  // After a month, the token cannot be renewed either.
  letTokensEnd();
  school.faults.add({ path: 'oauth/token', status: 400 });
  await page.reload();
  await courses(page).first().waitFor();
});

test('who has no learning service finds no way to it', async ({ page, school }) => {
  school.faults.add({ path: 'learn_auth', status: 403 });
  await openSignedIn(page, school, 'gate');
  const asked = page.waitForResponse(/learn_auth/);
  await page.getByRole('button', { name: 'Menu' }).first().click();
  await asked;
  await page.locator('ion-menu').getByText('Dark Mode').waitFor();
  expect(await page.locator('ion-menu').getByText('Learn', { exact: true }).count()).toBe(0);
});
