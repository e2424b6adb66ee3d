import type { Page } from 'playwright-core';
import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { loadAll } from './screen.ts';

const books = (page: Page) => page.locator('li');
/** Comes to the end of the list, which then grows. */
const scrollOn = (page: Page) => page.locator('list-end').last().scrollIntoViewIfNeeded();

test('the counts may fail, the ways into the library stay', async ({ page, school }) => {
  school.faults.add({ path: 'api/libraries', status: 403 });
  await openSignedIn(page, school, 'teacher', '/library');
  const overdue = page.getByRole('link', { name: 'Overdue Books' });
  await overdue.waitFor();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('link', { name: 'Borrowed Books 1' }).waitFor();
  // None is.
  await expect.poll(() => overdue.count()).toBe(0);
});

test('all returned books come, also after a failure, and the receipt of a fine', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'page=4', status: 500 });
  await openSignedIn(page, school, 'student', '/library');
  await page.getByText('Returned Books').click();
  await loadAll(books(page), 64);
  const texts = await books(page).allTextContents();
  expect(new Set(texts).size).toBe(64);

  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'receipt' }).first().click();
  expect((await download).suggestedFilename()).toBe('LF-22.pdf');
});

test('a guardian sees whose books these are', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/library');
  const child = accountOf(school, 'guardian').students[0].full_name;
  await page.locator('app-library page-header').getByText(child).waitFor();
  await page.getByText('Borrowed Books').click();
  await page.locator('app-library-books page-header').getByText(child).waitFor();
});

test('who has no books is told so, and who could not be told is not', async ({ page, school }) => {
  school.faults.add({ path: 'borrowed_books', status: 0 });
  await openSignedIn(page, school, 'admin', '/library-books');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('No Books to show').waitFor();
});

test('a search goes on as it began, until there is a new one', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/library-search');
  const text = page.getByRole('textbox', { name: 'Search' });
  const search = page.getByRole('button', { name: 'Search', exact: true });
  await text.fill('salt & pepper');
  await expect.poll(() => search.isDisabled()).toBe(true);
  await page.getByText('Title, author or book number').click();
  await page.getByRole('radio', { name: 'Title' }).click();
  await page.locator('ion-popover').waitFor({ state: 'detached' });
  // The button lay below the option: so soon, a tap there would pass for the second on that.
  await text.press('Enter');
  await books(page).first().waitFor();

  await text.fill('lighthouse road');
  const late = school.faults.hold('page=3');
  // Two pages of 25.
  while ((await books(page).count()) < 50) await scrollOn(page);
  await expect.poll(() => books(page).filter({ hasNotText: 'Salt & pepper' }).count()).toBe(0);

  await scrollOn(page);
  await late.arrived;
  await search.click();
  // Somebody else has it.
  await books(page).filter({ hasText: 'L-0001' }).filter({ hasText: 'borrowed' }).waitFor();
  late.release();
  await expect.poll(() => books(page).filter({ hasNotText: 'Lighthouse Road' }).count()).toBe(0);

  await text.fill('no such book');
  await page.keyboard.press('Enter');
  await page.getByText('Books not found with your search query. Try again!').waitFor();
});
