/*
 * Runs the app's build for several schools in a browser against a local school server, and covers
 * finding, adding, switching and removing schools as well as races between slow replies and quick
 * taps. Tests start at the bare address or through `openSignedIn`, where the first account in the
 * list decides which school is open. `school.faults` holds or breaks replies, so that a test can
 * act while a request is still under way.
 */
import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { PASSWORD } from '../local-school/records/schools.ts';
import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { signIn } from './sign-in.ts';

const searchField = (page: Page) => page.getByRole('searchbox');

/**
 * Takes effect only for page loads after the call, because Playwright runs an init script before
 * the page's own scripts. A test must call this before it opens the app.
 */
const skipWelcomeSlides = (page: Page) =>
  page.addInitScript(() => {
    localStorage.setItem('store.is_first_launch', 'true');
    localStorage.setItem('store.first_launch_lang_dialog_shown', 'true');
  });

/**
 * Expects the school search to be open, and returns only when the dashboard shows, so the caller
 * can use the menu at once. The search gets just the first five letters: "Riverside School" is
 * typed as "River".
 */
async function signInAt(page: Page, school: string, username: string) {
  await searchField(page).fill(school.slice(0, 5));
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

describe('an app for several schools', () => {
  test.override({ build: 'local-group' });

  test('finds schools, and keeps an account for each', async ({ page, school }) => {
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
    // No sign-in follows this tap, so the teacher's name can appear only if the app has kept the
    // first account while the second was added.
    await page.getByText(riverside.domain).click();
    await page
      .getByText(accountOf(school, 'teacher').full_name)
      .filter({ visible: true })
      .waitFor();
  });

  test('removes schools together with their language', async ({ page, school }) => {
    const [riverside, , alnoor] = school.schools;
    await skipWelcomeSlides(page);
    await openSignedIn(page, school, ['teacher@alnoor', 'teacher']);
    await page.getByRole('button', { name: 'القائمة' }).click();
    await page.getByText('تبديل المدرسة').click();
    await page.getByRole('button', { name: 'إزالة المدرسة' }).last().click();
    await page.getByRole('button', { name: 'موافق' }).click();
    const list = page.locator('page-schools-list');
    await list.getByText(alnoor.title).waitFor({ state: 'hidden' });
    await list.getByText(riverside.title).waitFor();
    // The button has an English name now, although the app was Arabic until the school was
    // removed.
    await page.getByRole('button', { name: 'Remove school' }).click();
    await page.getByRole('button', { name: 'OK' }).click();
    await page.getByText("Let's connect to your school").waitFor();
    await expect.poll(() => page.locator('html').getAttribute('dir')).toBe('ltr');
  });

  test('a new password stays valid after a change to another school and back', async ({
    page,
    school,
  }) => {
    const [riverside, hilltop] = school.schools;
    await skipWelcomeSlides(page);
    await openSignedIn(page, school, ['teacher', 'teacher@hilltop']);
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByText('Change password').click();
    await page.getByRole('textbox', { name: 'Current password' }).fill(PASSWORD);
    await page.getByRole('textbox', { name: 'New password' }).fill('better');
    await page.getByRole('button', { name: 'Change password' }).click();
    // The app starts at riverside, so the round trip is hilltop, then riverside. The last step
    // matters: the teacher must appear there without another sign-in, although the password has
    // changed.
    for (const { title, client_id } of [hilltop, riverside]) {
      await openSchoolsList(page);
      await page.locator('page-schools-list').getByRole('button', { name: title }).click();
      const teacher = accountOf(school, `teacher@${client_id}`);
      await page.getByText(teacher.full_name).filter({ visible: true }).waitFor();
    }
  });

  test('a late reply from another school doesn’t change the open page', async ({
    page,
    school,
  }) => {
    await skipWelcomeSlides(page);
    await openSignedIn(page, school, 'teacher@hilltop');
    await openSchoolsList(page);
    await page.getByRole('button', { name: 'Add new school' }).click();
    await searchField(page).fill('river');
    // Set before the tap, so that it catches the request for Riverside's details. Waiting for
    // `arrived` ensures that the user goes back only after that request was sent.
    const late = school.faults.hold('schools/details');
    await page.getByRole('button', { name: 'Riverside' }).click();
    await late.arrived;
    await page.locator('page-tutorial').getByRole('button', { name: 'Back' }).click();
    await page.locator('page-school-search').getByRole('button', { name: 'Back' }).click();
    await page.locator('page-schools-list').getByRole('button', { name: 'Hilltop' }).click();
    // Leaves the home tab, because a late reply that opened home would otherwise go unnoticed.
    await page.getByRole('tab', { name: 'Events' }).click();
    await page.waitForURL('**/tabs/events');
    // Starts to listen before the release, or the response could pass unseen.
    const dashboard = page.waitForResponse(/dashboard/);
    late.release();
    await (await dashboard).finished();
    // Gives the app time to act on the response. Without this wait, the check could pass before a
    // wrong page change happens.
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
    expect(page.url()).toContain('/tabs/events');
  });

  test('opens the first school if the user quickly taps a second one', async ({ page, school }) => {
    const [, hilltop, alnoor] = school.schools;
    await skipWelcomeSlides(page);
    await page.goto('/');
    await page.getByText('Search').click();
    await searchField(page).fill('example');
    // Holds back the Arabic texts, so that alnoor is still opening when the second tap comes.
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

  test('shows the schools of the latest search, and "Try again" if it fails', async ({
    page,
    school,
    requests,
  }) => {
    await skipWelcomeSlides(page);
    await page.goto('/');
    await page.getByText('Search').click();
    // Spaces and underscores count as an empty search: the app shows its prompt and sends no
    // request.
    await searchField(page).fill('  __ ');
    await page.getByText('Enter school name or url.').waitFor();

    const late = school.faults.hold('api/schools/search');
    await searchField(page).fill('river');
    await late.arrived;
    await searchField(page).fill('nowhere');
    await page.getByText('No schools found.').waitFor();
    late.release();
    // The first request for "hilltop" gets the 403. The retry is held, then answered with `ok:
    // false` despite its status of 200, and this must offer "Try again" too.
    school.faults.add({ path: 'api/schools/search', status: 403 });
    const refusal = school.faults.hold('api/schools/search', { status: 200, body: { ok: false } });
    await searchField(page).fill('hilltop');
    const retry = page.getByRole('button', { name: 'Try again' });
    await retry.click();
    await retry.waitFor({ state: 'hidden' });
    refusal.release();
    await retry.click();
    await page.getByRole('button', { name: 'Hilltop' }).waitFor();
    await expect.poll(() => page.getByText('Riverside').count()).toBe(0);
    // One request each for "river", "nowhere" and "hilltop", plus two retries, makes five.
    expect(requests.filter(({ url }) => url.includes('schools/search'))).toHaveLength(5);
  });
});
