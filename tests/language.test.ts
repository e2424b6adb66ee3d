import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { mailOf } from '../local-school/records/mail.ts';
import { expect, openSignedIn, openSignedOut, test } from './fixtures.ts';
import { toast } from './screen.ts';

const choose = async (page: Page, language: string, ok: string) => {
  await page.getByRole('radio', { name: language }).click();
  await page.getByRole('button', { name: ok, exact: true }).click();
};
const direction = (page: Page) => page.evaluate(() => document.documentElement.dir);

test('the app asks for the language once, and the user can change it at any time', async ({
  page,
}) => {
  await page.goto('/');
  await choose(page, 'العربية', 'OK');
  await page.getByRole('button', { name: 'تسجيل الدخول' }).waitFor();

  await page.reload();
  await page.getByRole('button', { name: 'تسجيل الدخول' }).waitFor();
  await expect.poll(() => direction(page)).toBe('rtl');
  const english = page.evaluate(() =>
    performance.getEntriesByName(`${location.origin}/assets/i18n/en.json`),
  );
  expect(await english, 'requests for unused texts').toEqual([]);

  await page.getByRole('button', { name: 'تغيير اللغة' }).click();
  await choose(page, 'English', 'موافق');
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
  await expect.poll(() => direction(page)).toBe('ltr');
});

describe('at an Arabic school', () => {
  test.override({ settings: { SCHOOL_IDENTITY: 'alnoor' } });

  test('the first question selects Arabic, even if the school replies late', async ({
    page,
    school,
  }) => {
    const details = school.faults.hold('schools/details');
    const languages = page.waitForResponse(/available_languages/);
    await page.goto('/');
    await (await languages).finished();
    details.release();
    await page.getByRole('radio', { name: 'العربية', checked: true }).waitFor();
  });
});

test('a late question for the language does not open on the next page', async ({
  page,
  school,
}) => {
  const languages = school.faults.hold('available_languages');
  await page.goto('/');
  await languages.arrived;
  await page.getByRole('button', { name: 'Sign in' }).click();
  const field = page.getByLabel('Username');
  await field.fill('teacher');
  const reply = page.waitForResponse(/available_languages/);
  languages.release();
  await (await reply).finished();
  await page.waitForFunction(() => !document.querySelector('ion-alert'));
  await page.keyboard.type(' 2');
  await expect.poll(() => field.inputValue()).toBe('teacher 2');
});

test('after a change of language, a signed-in user is at home', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/tabs/lumora');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Switch language').click();
  await choose(page, 'العربية', 'OK');
  await page.waitForURL('**/tabs/home');
});

test('a change of language asks before it discards unsaved changes', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/notificationSetting');
  const setting = page.getByRole('switch', { name: 'Attendance' });
  await setting.click();
  for (const answer of ['Cancel', 'Discard']) {
    // Like a swipe from the edge of the screen.
    await page
      .locator('ion-menu')
      .evaluate((menu) => (menu as unknown as { open(): Promise<boolean> }).open());
    await page.getByText('Switch language').click();
    await choose(page, 'العربية', 'OK');
    await page.getByText('Discard changes ?').waitFor();
    await page.getByRole('button', { name: answer }).click();
    await page.getByText('Discard changes ?').waitFor({ state: 'detached' });
    if (answer === 'Cancel') await setting.waitFor();
  }
  await page.waitForURL('**/tabs/home');
  expect(await direction(page)).toBe('rtl');
});

test('the cards for the next start have the direction of the new language', async ({
  page,
  school,
}) => {
  const storedCards = () => page.evaluate(() => localStorage.getItem('home_cards'));
  await openSignedIn(page, school, 'teacher');
  await expect.poll(storedCards).toContain('"language":"en","direction":"ltr"');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Switch language').click();
  await choose(page, 'العربية', 'OK');
  await expect.poll(storedCards).toContain('"language":"ar","direction":"rtl"');
});

test('a long English text keeps its beginning in the Arabic app', async ({ page, school }) => {
  const subject = 'Question about the fractions in the homework for next week';
  const alnoor = school.schools.find(({ client_id }) => client_id === 'alnoor')!;
  for (const conversation of mailOf(alnoor).conversations) conversation.subject = subject;
  await openSignedIn(page, school, 'teacher@alnoor', '/tabs/messages');
  const text = page.getByText(subject).first();
  // iPhones cut a text off at the end of this direction.
  expect(await text.evaluate((element) => getComputedStyle(element).direction)).toBe('ltr');
});

test.for([
  ['a text field', '/library-search', 'ion-input input'],
  ['a search field', '/students-document-all-search', 'ion-searchbar input'],
])('%s has the direction of the typed text', async ([, path, selector], { page, school }) => {
  await page.addInitScript(() => localStorage.setItem('store.user_preferred_locale', '"ar"'));
  await openSignedIn(page, school, 'student', path);
  const field = page.locator(selector);
  const directionOf = () => field.evaluate((input) => getComputedStyle(input).direction);
  // The second page empties the field while it opens. Both give it the focus in the end.
  await page.locator(`${selector}:focus`).waitFor();
  expect(await directionOf()).toBe('rtl');
  await field.fill('teacher');
  expect(await directionOf()).toBe('ltr');
  await field.fill('');
  expect(await directionOf()).toBe('rtl');
});

test.describe('if the languages fail to load', () => {
  test.override({ expectedFaults: ['500'] });

  test('a tap on the language button shows a toast', async ({ page, school }) => {
    school.faults.add({ path: 'available_languages', status: 500 });
    await openSignedOut(page);
    await page.getByRole('button', { name: 'Switch language' }).click();
    await toast(page, 'This could not be loaded.');
  });
});
