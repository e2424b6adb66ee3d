/*
 * Checks the library screens for several kinds of account: the start page with its numbers, the
 * lists of books, and the search. Faults and held replies are set before the request they should
 * meet, and the tests then follow how the app recovers, loads further pages and ignores replies
 * that come too late. The helpers work on whatever list is on the page, so a test has to be on the
 * right screen before it counts books.
 */
import type { Page } from 'playwright-core';
import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { loadAll } from './screen.ts';

const books = (page: Page) => page.locator('li');
/** Scrolls to the end of the list, which then loads the next page. */
const scrollToEnd = (page: Page) => page.locator('list-end').last().scrollIntoViewIfNeeded();

test('keeps the links of the library if the numbers of books fail to load', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'api/libraries', status: 403 });
  await openSignedIn(page, school, 'teacher', '/library');
  const overdue = page.getByRole('link', { name: 'Overdue Books' });
  await overdue.waitFor();
  await page.getByRole('button', { name: 'Try again' }).click();
  // The number proves that the counts have arrived. Only then does the missing link for overdue
  // books mean anything.
  await page.getByRole('link', { name: 'Borrowed Books 1' }).waitFor();
  // The teacher has no overdue books.
  await expect.poll(() => overdue.count()).toBe(0);
});

test('loads all returned books, even after a failure, and downloads the receipt of a fine', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'page=4', status: 500 });
  await openSignedIn(page, school, 'student', '/library');
  await page.getByText('Returned Books').click();
  await loadAll(books(page), 64);
  const texts = await books(page).allTextContents();
  // A set drops equal texts, so 64 distinct rows show that the retry after the failure didn't add
  // a page twice.
  expect(new Set(texts).size).toBe(64);

  // Starts listening before the tap, or a quick download could be missed.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'receipt' }).first().click();
  expect((await download).suggestedFilename()).toBe('LF-22.pdf');
});

test('shows a guardian the name of the child', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/library');
  const child = accountOf(school, 'guardian').students[0].full_name;
  await page.locator('app-library page-header').getByText(child).waitFor();
  await page.getByText('Borrowed Books').click();
  await page.locator('app-library-books page-header').getByText(child).waitFor();
});

test('shows the message for an empty list only after the books have loaded', async ({
  page,
  school,
}) => {
  // Status 0 fails the request without a reply, so the page must offer a retry first.
  school.faults.add({ path: 'borrowed_books', status: 0 });
  await openSignedIn(page, school, 'admin', '/library-books');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('No Books to show').waitFor();
});

test('loads more results for the submitted search, not for a text that is only typed', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/library-search');
  const text = page.getByRole('textbox', { name: 'Search' });
  const search = page.getByRole('button', { name: 'Search', exact: true });
  // Unless the app encodes the ampersand, the search text would end at it.
  await text.fill('salt & pepper');
  // Text alone isn't enough: the search also needs a field to look in.
  await expect.poll(() => search.isDisabled()).toBe(true);
  await page.getByText('Title, author or book number').click();
  await page.getByRole('radio', { name: 'Title' }).click();
  await page.locator('ion-popover').waitFor({ state: 'detached' });
  // The button is where the option was. The app ignores a second tap in the same place, so press Enter.
  await text.press('Enter');
  await books(page).first().waitFor();

  // Typed but not submitted, so the second page of 25 must still come from the search for salt &
  // pepper.
  await text.fill('lighthouse road');
  const staleReply = school.faults.hold('page=3');
  // A page has 25 books.
  while ((await books(page).count()) < 50) await scrollToEnd(page);
  await expect.poll(() => books(page).filter({ hasNotText: 'Salt & pepper' }).count()).toBe(0);

  // With 50 rows loaded, this asks for page 3 of the old search, whose reply is held until the new
  // results are visible.
  await scrollToEnd(page);
  await staleReply.arrived;
  await search.click();
  // The student has borrowed this book.
  await books(page).filter({ hasText: 'L-0001' }).filter({ hasText: 'borrowed' }).waitFor();
  // The old reply arrives last and must not add its books to the new results.
  staleReply.release();
  await expect.poll(() => books(page).filter({ hasNotText: 'Lighthouse Road' }).count()).toBe(0);

  await text.fill('no such book');
  await page.keyboard.press('Enter');
  await page.getByText('Books not found with your search query. Try again!').waitFor();
});
