import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { PASSWORD } from '../local-school/records/schools.ts';
import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { signIn } from './sign-in.ts';

const search = (page: Page) => page.getByRole('searchbox');

const skipGreeting = (page: Page) =>
  page.addInitScript(() => {
    localStorage.setItem('store.is_first_launch', 'true');
    localStorage.setItem('store.first_launch_lang_dialog_shown', 'true');
  });

async function signInAt(page: Page, school: string, username: string) {
  await search(page).fill(school.slice(0, 5));
  await page.getByRole('button', { name: school }).click();
  await page.getByRole('button', { name: 'Sign in' }).click();
  await signIn(page, username, PASSWORD);
  await page.getByRole('heading', { name: 'Dashboard' }).waitFor();
}

async function openSchoolsList(page: Page) {
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Switch school').click();
  await page.getByRole('heading', { name: 'Schools' }).waitFor();
}

describe('an app for many schools', () => {
  test.override({ build: 'local-group' });

  test('finds schools, and keeps them apart', async ({ page, school }) => {
    const [riverside, hilltop] = school.schools;
    await page.goto('/');
    await page.getByRole('button', { name: 'Cancel' }).click();
    await page.getByRole('button', { name: 'Skip' }).click();
    await page.getByRole('button', { name: 'Get Started' }).click();
    await signInAt(page, riverside.title, 'teacher');

    await openSchoolsList(page);
    await page.getByRole('button', { name: 'Add new school' }).click();
    await signInAt(page, hilltop.title, 'guardian');
    await openSchoolsList(page);
    await page.getByText(riverside.domain).click();
    await page
      .getByText(accountOf(school, 'teacher').full_name)
      .filter({ visible: true })
      .waitFor();
  });

  test('lets schools go, and their language with them', async ({ page, school }) => {
    const [riverside, , alnoor] = school.schools;
    await skipGreeting(page);
    await openSignedIn(page, school, ['teacher@alnoor', 'teacher']);
    await page.getByRole('button', { name: 'القائمة' }).click();
    await page.getByText('تبديل المدرسة').click();
    await page.getByRole('button', { name: 'إزالة المدرسة' }).last().click();
    await page.getByRole('button', { name: 'موافق' }).click();
    const list = page.locator('page-schools-list');
    await list.getByText(alnoor.title).waitFor({ state: 'hidden' });
    await list.getByText(riverside.title).waitFor();
    await page.getByRole('button', { name: 'Remove school' }).click();
    await page.getByRole('button', { name: 'OK' }).click();
    await page.getByText("Let's connect to your school").waitFor();
    await expect.poll(() => page.locator('html').getAttribute('dir')).toBe('ltr');
  });

  test('a new password holds after a visit to another school', async ({ page, school }) => {
    const [riverside, hilltop] = school.schools;
    await skipGreeting(page);
    await openSignedIn(page, school, ['teacher', 'teacher@hilltop']);
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByText('Change password').click();
    await page.getByRole('textbox', { name: 'Current password' }).fill(PASSWORD);
    await page.getByRole('textbox', { name: 'New password' }).fill('better');
    await page.getByRole('button', { name: 'Change password' }).click();
    for (const { title, client_id } of [hilltop, riverside]) {
      await openSchoolsList(page);
      await page.locator('page-schools-list').getByRole('button', { name: title }).click();
      const teacher = accountOf(school, `teacher@${client_id}`);
      await page.getByText(teacher.full_name).filter({ visible: true }).waitFor();
    }
  });

  test('a school that answers late does not call anybody back', async ({ page, school }) => {
    await skipGreeting(page);
    await openSignedIn(page, school, 'teacher@hilltop');
    await openSchoolsList(page);
    await page.getByRole('button', { name: 'Add new school' }).click();
    await search(page).fill('river');
    const late = school.faults.hold('schools/details');
    await page.getByRole('button', { name: 'Riverside' }).click();
    await late.asked;
    await page.locator('page-tutorial').getByRole('button', { name: 'Back' }).click();
    await page.locator('page-school-search').getByRole('button', { name: 'Back' }).click();
    await page.locator('page-schools-list').getByRole('button', { name: 'Hilltop' }).click();
    await page.getByRole('tab', { name: 'Events' }).click();
    await page.waitForURL('**/tabs/events');
    const dashboard = page.waitForResponse(/dashboard/);
    late.release();
    await (await dashboard).finished();
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
    expect(page.url()).toContain('/tabs/events');
  });

  test('an impatient tap on another school does not mix the two', async ({ page, school }) => {
    const [, hilltop, alnoor] = school.schools;
    await skipGreeting(page);
    await page.goto('/');
    await page.getByText('Search').click();
    await search(page).fill('example');
    const dictionary = Promise.withResolvers<void>();
    await page.route('**/ar*.json', async (route) => {
      await dictionary.promise;
      await route.continue();
    });
    await page.getByText(alnoor.domain).click();
    await page.getByText(hilltop.domain).click();
    dictionary.resolve();
    await page.getByRole('heading', { name: alnoor.title }).waitFor();
    await page.getByText(alnoor.phone).waitFor();
  });

  test('shows what the newest search finds, and never a failure as an empty list', async ({
    page,
    school,
    requests,
  }) => {
    await skipGreeting(page);
    await page.goto('/');
    await page.getByText('Search').click();
    await search(page).fill('  __ ');
    await page.getByText('Enter school name or url.').waitFor();

    const late = school.faults.hold('api/schools/search');
    await search(page).fill('river');
    await late.asked;
    await search(page).fill('nowhere');
    await page.getByText('No schools found.').waitFor();
    late.release();
    school.faults.add({ path: 'api/schools/search', status: 403 });
    const refusal = school.faults.hold('api/schools/search', { status: 200, body: { ok: false } });
    await search(page).fill('hilltop');
    const again = page.getByRole('button', { name: 'Try again' });
    await again.click();
    await again.waitFor({ state: 'hidden' });
    refusal.release();
    await again.click();
    await page.getByRole('button', { name: 'Hilltop' }).waitFor();
    await expect.poll(() => page.getByText('Riverside').count()).toBe(0);
    expect(requests.filter(({ url }) => url.includes('schools/search'))).toHaveLength(5);
  });
});
