import type { Page } from 'playwright-core';
import { accountOf, address, expect, openSignedIn, test, type LocalSchool } from './fixtures.ts';

/** Opens the documents of the son, whose mother keeps them. */
async function openAsMother(page: Page, school: LocalSchool): Promise<void> {
  accountOf(school, 'guardian').students.shift();
  await openSignedIn(page, school, 'guardian', '/student-document');
  await card(page, 'Annual report.pdf').waitFor();
}

const visible = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
const search = (page: Page) => visible(page).getByPlaceholder('Search documents...');
const card = (page: Page, name: string) =>
  visible(page).locator('document-card').filter({ hasText: name });
const toast = (page: Page, text: string) =>
  page.locator('ion-toast').last().getByText(text).waitFor();
const close = (page: Page) => page.getByRole('button', { name: 'Close' }).click();

async function choose(page: Page, name: string, action: 'Edit' | 'Delete'): Promise<void> {
  await card(page, name).getByRole('button', { name: 'Actions for' }).click();
  await page.getByRole('radio', { name: action }).click();
  await page.getByRole('button', { name: 'OK' }).click();
}

test('all categories come once, also after a failure', async ({ page, school }) => {
  school.faults.add({ path: 'page=2', status: 500 });
  await openAsMother(page, school);
  const headings = page.getByRole('heading', { level: 2 });
  while ((await headings.count()) < 23) {
    await page.locator('list-end').scrollIntoViewIfNeeded();
    const again = page.getByRole('button', { name: 'Try again' });
    if (await again.count()) await again.click();
  }
  const names = await headings.allTextContents();
  expect(new Set(names).size).toBe(23);
  expect(names.at(-1)).toBe('Term 16');
});

test('a photo that the mother adds at the second try is there for her son', async ({
  page,
  school,
  requests,
}) => {
  await openAsMother(page, school);
  const add = async () => {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Add' }).first().click();
    await (
      await chooser
    ).setFiles({
      name: 'Prize & 1st.png',
      mimeType: 'image/png',
      buffer: Buffer.from(
        'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
        'base64',
      ),
    });
  };
  school.faults.add({ path: '/documents', method: 'POST', status: 500 });
  await add();
  await toast(page, 'Failed to upload document. Please try again.');
  await add();
  await toast(page, 'Document uploaded successfully!');
  await card(page, 'Prize & 1st.png').waitFor();
  const upload = requests.findLast(({ method }) => method === 'POST')!;
  expect([...(await upload.formData()).keys()]).toEqual(
    ['attachment_name', 'category', 'is_registered', 'attachment'].map(
      (field) => `student_attachment[${field}]`,
    ),
  );

  const context = await page.context().browser()!.newContext();
  const phone = await context.newPage();
  await openSignedIn(phone, school, 'student', new URL('/student-document', page.url()).href);
  await card(phone, 'Prize & 1st.png').getByText('Prize & 1st.png').click();
  await phone.getByRole('img', { name: 'Prize & 1st.png' }).waitFor();
  const download = phone.waitForEvent('download');
  await phone.getByRole('button', { name: 'Download', exact: true }).click();
  expect((await download).suggestedFilename()).toBe('Prize & 1st.png');
  await phone.getByText('Document downloaded successfully').waitFor();
  // He only reads.
  expect(await phone.getByRole('button', { name: /^Add$|^Actions/ }).count()).toBe(0);
  await context.close();
});

test('a long category is filtered, and no PDF out of sight is fetched', async ({
  page,
  school,
  requests,
}) => {
  await openAsMother(page, school);
  await page.getByRole('button', { name: 'See All' }).first().click();
  await card(page, 'Weekly report 1.pdf').waitFor();
  await card(page, 'Annual report.pdf').locator('.badge').waitFor();
  await search(page).fill('REPORT 56');
  await card(page, 'Weekly report 56.pdf').locator('.badge').waitFor();
  expect(await visible(page).locator('document-card').count()).toBe(1);
  const fetched = requests.map(({ url }) => decodeURIComponent(url)).join();
  expect(fetched).not.toContain('Weekly report 30.pdf');
  expect(fetched).toContain('Weekly report 56.pdf');
});

test('the newest search stands, also after a hit was deleted', async ({ page, school }) => {
  await openAsMother(page, school);
  await search(page).click();
  const field = search(page);
  await card(page, 'Yearbook.pdf').waitFor();
  const late = school.faults.hold('name=weekly');
  await field.fill('weekly');
  await late.asked;
  await field.fill('report & 50%');
  await card(page, 'Report & 50% scholarship #1.pdf').waitFor();
  late.release();
  await choose(page, 'Report & 50%', 'Delete');
  await toast(page, 'Document deleted successfully!');
  await page.getByText('No results found.').waitFor();
  expect(await field.inputValue()).toBe('report & 50%');

  // The way back doesn't lead here once more.
  await page.getByRole('button', { name: 'Back' }).last().click();
  await card(page, 'Annual report.pdf').waitFor();
  expect(address(page)).toBe('/student-document');
});

test('a preview shows the document, or says why not', async ({ page, school, expectedFaults }) => {
  expectedFaults.push('404 (Not Found)', 'Indexing all PDF objects');
  await openSignedIn(page, school, 'student', '/students-document-all-search');
  const open = async (name: string) => {
    await search(page).fill(name);
    await card(page, name).getByText(name).click();
  };
  const download = page.getByRole('button', { name: 'Download', exact: true });

  await open('Letter from the printer.pdf');
  await page.locator('.textLayer').getByText('Letter from the printer').waitFor();
  await close(page);

  await open('Damaged letter.pdf');
  await toast(page, 'Failed to load PDF. Please try again.');
  expect(await download.isDisabled()).toBe(true);
  await close(page);

  await open('Chess club.jpg');
  await toast(page, 'Image failed to load.');
  await close(page);

  school.faults.add({ path: 'api/documents', status: 0 });
  await open('Passport.pdf');
  await toast(page, 'Network error. Please check your connection.');
  expect(await download.isDisabled()).toBe(true);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.locator('.textLayer').getByText('Passport').waitFor();
  expect(await download.isEnabled()).toBe(true);
});

test('a document gets another name and category from each list', async ({ page, school }) => {
  await openAsMother(page, school);
  const change = async (from: string, to: string, category: string) => {
    await choose(page, from, 'Edit');
    await page.getByRole('textbox', { name: 'Document Name' }).fill(` ${to} `);
    await page.locator('ion-select').click();
    await page.getByRole('radio', { name: category, exact: true }).click();
    await page.getByRole('button', { name: 'OK' }).click();
    await page.getByRole('button', { name: 'Update Document' }).click();
    await toast(page, 'Document updated successfully!');
    const section = visible(page).locator('section').filter({ hasText: category });
    await section.getByText(to, { exact: true }).waitFor();
  };
  await change('Annual report.pdf', 'First.pdf', 'Term 1');
  await page.getByRole('button', { name: 'See All' }).first().click();
  await change('Weekly report 9.pdf', 'Second.pdf', 'Term 2');
  await search(page).click();
  await change('Weekly report 2.pdf', 'Third.pdf', 'Term 3');
});
