/*
 * Tests the document pages from the list to the upload, the preview, the search and the edit form,
 * as a guardian who may change documents and as a student who may only read. Most tests follow one
 * pattern: add a fault or hold a reply in the local school, act in the page, then check that the
 * page agrees with what the school has stored. Locators start from one of the lists, because
 * several pages can be in the document at once. A fault has to be in place before the action whose
 * request it should hit, and waits for events start before the click that causes them.
 */
import type { Locator, Page } from 'playwright-core';
import {
  accountOf,
  address,
  anotherPhone,
  expect,
  openSignedIn,
  test as base,
  type LocalSchool,
} from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { button, loadAll, toast } from './screen.ts';

/** The library for thumbnails logs this when the app cancels a file. */
const test = base.extend('expectedFaults', () => ['Worker was terminated']);

/** The three pages with documents. Several can be open at the same time. */
const listsOf = (page: Page) => ({
  all: page.locator('app-student-document'),
  category: page.locator('app-student-doc-search'),
  search: page.locator('app-students-document-all-search'),
});
/**
 * The text filter ignores case and accepts a part of the card's text. The ending matters for
 * numbered names: 'Weekly report 5.pdf' does not match report 56, while 'Weekly report 5' would.
 */
const card = (list: Locator, name: string) =>
  list.locator('document-card').filter({ hasText: name });
const field = (list: Locator) => list.getByPlaceholder('Search documents...');

async function add(list: Locator, name: string, mimeType: string, content: Buffer): Promise<void> {
  // Not awaited yet: the wait has to start before the click, or the event could be over before
  // anyone listens.
  const chooser = list.page().waitForEvent('filechooser');
  await list.getByRole('button', { name: 'Add' }).first().click();
  await (await chooser).setFiles({ name, mimeType, buffer: content });
}

/** Opens the son's documents as his mother, who may change them. */
async function openAsMother(page: Page, school: LocalSchool) {
  // Takes the guardian's first student out of the school's data before the sign-in, so that the
  // app starts with the remaining one.
  accountOf(school, 'guardian').students.shift();
  await openSignedIn(page, school, 'guardian', '/student-document');
  const lists = listsOf(page);
  await card(lists.all, 'Annual report.pdf').waitFor();
  return lists;
}

/**
 * Looks for the card in the given list, but for the choices and the OK button in the whole page,
 * since the dialog is not part of the list. The name may be a part of the card's text but has to
 * match one card only.
 */
async function choose(list: Locator, name: string, action: 'Edit' | 'Delete'): Promise<void> {
  await card(list, name).getByRole('button', { name: 'Actions for' }).click();
  await list.page().getByRole('radio', { name: action }).click();
  await list.page().getByRole('button', { name: 'OK', exact: true }).click();
}

test('the list shows each category once, even after a failure, and keeps its scroll position', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'page=2', status: 500 });
  const { all, search } = await openAsMother(page, school);
  const headings = all.getByRole('heading', { level: 2 });
  await loadAll(headings, 23);
  const names = await headings.allTextContents();
  // 23 headings with 23 different names: a category that appears again after the failed page was
  // repeated would make the set smaller.
  expect(new Set(names).size).toBe(23);
  expect(names.at(-1)).toBe('Term 16');

  await headings.last().scrollIntoViewIfNeeded();
  const position = await headings.last().boundingBox();
  await field(all).click();
  await card(search, 'Yearbook.pdf').waitFor();
  const renewed = page.waitForResponse(/page=3/);
  // The return makes the list load again. The position is compared only after the reply for page
  // 3, so a jump caused by the renewed data would show.
  await search.getByRole('button', { name: 'Back' }).click();
  await renewed;
  await expect.poll(() => headings.last().boundingBox()).toEqual(position);
});

test('says at the first visit that the documents could not load', async ({ page, school }) => {
  school.faults.add({ path: 'documents?page=1', status: 500 });
  await openSignedIn(page, school, 'student', '/student-document');
  await toast(page, 'Failed to load documents.');
});

test('the mother adds a photo after a failed upload, and her son sees it', async ({
  page,
  school,
  requests,
}) => {
  const { all } = await openAsMother(page, school);
  const name = 'Prize & 1st.png';
  const dot =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  const addPhoto = () => add(all, name, 'image/png', Buffer.from(dot, 'base64'));
  // Limited to POST, so that requests which only read the list still succeed. The fault serves one
  // request, hence the second attempt gets through.
  school.faults.add({ path: '/documents', method: 'POST', status: 500 });
  await addPhoto();
  await toast(page, 'Failed to upload document. Please try again.');
  // Hits the reload that follows the successful upload, not the upload itself.
  school.faults.add({ path: 'documents?page=1', status: 500 });
  await addPhoto();
  await toast(page, 'Document uploaded successfully!');
  // The list shows the photo although it can't be reloaded. The photo has no buttons yet.
  await all.getByRole('button', { name: 'Try again' }).waitFor();
  await card(all, name).waitFor();
  expect(await all.getByRole('button', { name: `Download ${name}` }).count()).toBe(0);
  await all.getByRole('button', { name: 'Try again' }).click();
  await all.getByRole('button', { name: `Download ${name}` }).waitFor();
  // Takes the last POST because the first upload failed. The keys are compared in order, and each
  // has the form 'student_attachment[category]'.
  const upload = requests.findLast(({ method }) => method === 'POST')!;
  expect([...(await upload.formData()).keys()]).toEqual(
    ['attachment_name', 'category', 'is_registered', 'attachment'].map(
      (part) => `student_attachment[${part}]`,
    ),
  );

  // The second phone signs in to the same school, so the photo it shows has to come from there and
  // not from the first page.
  const phone = await anotherPhone(page);
  await openSignedIn(phone, school, 'student', '/student-document');
  await card(listsOf(phone).all, name).getByText(name).click();
  await phone.getByRole('img', { name }).waitFor();
  const download = phone.waitForEvent('download');
  await phone.getByRole('button', { name: 'Download', exact: true }).click();
  expect((await download).suggestedFilename()).toBe(name);
  await phone.getByText('Document downloaded successfully').waitFor();
  // The son may only read.
  await phone.getByRole('button', { name: 'Close' }).click();
  await phone.getByRole('button', { name: `Download ${name}` }).waitFor();
  // Covers both the button for adding and the menus whose names begin with 'Actions'. The wait for
  // the Download button comes first, because a page that is still empty would have no such buttons
  // either.
  await expect.poll(() => phone.getByRole('button', { name: /^Add$|^Actions/ }).count()).toBe(0);
});

test('a document uploads, even if another one is still uploading and then fails', async ({
  page,
  school,
}) => {
  const { all } = await openAsMother(page, school);
  const failure = school.faults.hold('/documents', { method: 'POST', status: 500 });
  // The phone may hand over a file some seconds after the user has chosen it.
  const hand = (index: number, name: string) =>
    all
      .locator('input[type=file]')
      .nth(index)
      .setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.from('Well done') });
  await hand(0, 'First.txt');
  // Makes sure that the held reply belongs to the first file. Otherwise the second upload could
  // reach the school earlier and receive the failure.
  await failure.arrived;
  await hand(1, 'Second.txt');
  failure.release();
  await toast(page, 'Failed to upload document. Please try again.');
  await card(all, 'Second.txt').waitFor();
  expect(await card(all, 'First.txt').count()).toBe(0);
});

test('the list shows what the school has stored, even if its reply got lost', async ({
  page,
  school,
}) => {
  const { all } = await openAsMother(page, school);
  // The school carries out the request and then drops the reply, so the app sees a failure
  // although the change is stored. Only another look at the school's list can tell it the truth.
  const loseReply = (method: string) =>
    school.faults.add({ path: '/documents', method, status: 0, afterStoring: true });
  loseReply('POST');
  await add(all, 'Certificate.txt', 'text/plain', Buffer.from('Well done'));
  await card(all, 'Certificate.txt').waitFor();
  loseReply('DELETE');
  await choose(all, 'Certificate.txt', 'Delete');
  await card(all, 'Certificate.txt').waitFor({ state: 'detached' });
});

test('the user filters a long category, and the app loads no PDF outside the screen', async ({
  page,
  school,
  requests,
}) => {
  const { all, category } = await openAsMother(page, school);
  await all.getByRole('button', { name: 'See All' }).first().click();
  // The badge on a card serves as the sign that its thumbnail has been drawn.
  const drawn = (name: string) => card(category, name).locator('.badge').waitFor();
  await drawn('Annual report.pdf');
  await field(category).fill('REPORT 56');
  await drawn('Weekly report 56.pdf');
  await expect.poll(() => category.locator('document-card').count()).toBe(1);
  // Decodes the addresses because a space in a name travels as %20. Report 30 is far down the
  // unfiltered list, so a request for it would mean that the app also loads cards nobody has seen.
  const fetched = requests.map(({ url }) => decodeURIComponent(url)).join();
  expect(fetched).toContain('Weekly report 56.pdf');
  expect(fetched).not.toContain('Weekly report 30.pdf');
});

test('a slow PDF does not block the thumbnails of others, and a large one has none', async ({
  page,
  school,
}) => {
  const drawn = (list: Locator, name: string) => card(list, name).locator('.badge');
  const slowReply = school.faults.hold('Yearbook.pdf');
  const { all, category } = await openAsMother(page, school);
  await drawn(all, 'Annual report.pdf').waitFor();
  await slowReply.arrived;
  // Opening the category below has to cancel the request that is still held, and the browser
  // reports a cancelled request as failed.
  const ended = page.waitForEvent('requestfailed', (request) => /Yearbook/.test(request.url()));
  // This server can only send whole files.
  await page.route(/Yearbook/, async (route) => {
    const response = await route.fetch();
    // Drops the header that offers partial downloads, so the PDF library can't fetch just the
    // pieces it needs. The route starts after the first request was sent and therefore only
    // affects the second one, from the category page.
    const { 'accept-ranges': _, ...headers } = response.headers();
    await route.fulfill({ response, headers });
  });
  const whole = page.waitForResponse(/Yearbook/);
  await all.getByRole('button', { name: 'See All' }).first().click();
  await ended;
  await (await whole).finished();
  await drawn(category, 'Weekly report 5.pdf').waitFor();
  expect(await drawn(category, 'Yearbook.pdf').count()).toBe(0);
  // The page may still be loading the file.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a search stays the same after the connection was lost', async ({ page, school }) => {
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'student', '/students-document-all-search');
  const { search } = listsOf(page);
  await card(search, 'Yearbook.pdf').waitFor();
  await field(search).fill('weekly');
  await card(search, 'Yearbook.pdf').waitFor({ state: 'detached' });
  const hit = card(search, 'Weekly report 20.pdf');
  await hit.scrollIntoViewIfNeeded();
  // The box is measured from the edge of the screen, so it changes if the list scrolls, even when
  // the card keeps its place in the list.
  const position = await hit.boundingBox();
  await phone.emit('Network.networkStatusChange', { connected: false });
  await hit.waitFor({ state: 'hidden' });
  await phone.emit('Network.networkStatusChange', { connected: true });
  await hit.waitFor();
  expect(await hit.boundingBox()).toEqual(position);
  expect(await field(search).inputValue()).toBe('weekly');

  // Without a connection, the user can still close a document.
  await hit.getByText('Weekly report 20.pdf').click();
  await page.locator('.textLayer').getByText('Weekly report 20').waitFor();
  await phone.emit('Network.networkStatusChange', { connected: false });
  await expect.poll(() => address(page)).toBe('/errors');
  await button(page, 'Close').click();
  await page.locator('ion-modal').waitFor({ state: 'detached' });
});

test('the page shows the newest search, even after a result was deleted', async ({
  page,
  school,
}) => {
  const { all, search } = await openAsMother(page, school);
  await field(all).click();
  await card(search, 'Yearbook.pdf').waitFor();
  // Holds the reply to the first search until the second one has shown its result, so that the
  // older answer arrives last and could overwrite the newer one.
  const lateReply = school.faults.hold('name=weekly');
  await field(search).fill('weekly');
  await lateReply.arrived;
  // Both special characters need encoding in the address: a bare ampersand would end the name, and
  // a bare percent sign would begin an escape.
  await field(search).fill('report & 50%');
  await card(search, 'Report & 50% scholarship #1.pdf').waitFor();
  lateReply.release();
  await choose(search, 'Report & 50%', 'Delete');
  await toast(page, 'Document deleted successfully!');
  // The deleted document was the only hit. Reports from the late reply for 'weekly' would keep
  // this message away.
  await search.getByText('No results found.').waitFor();
  await expect.poll(() => field(search).inputValue()).toBe('report & 50%');

  // Going back doesn't open the search again.
  const renewed = page.waitForResponse(/documents\?page=1/);
  await search.getByRole('button', { name: 'Back' }).click();
  await card(all, 'Annual report.pdf').getByRole('button', { name: 'Download' }).click();
  expect(address(page)).toBe('/student-document');

  // The deleted document disappears although the list can't be reloaded.
  await renewed;
  // Added only after the reload caused by the return has its reply. Otherwise that reload would
  // use up the fault, and the one after the deletion would succeed.
  school.faults.add({ path: 'documents?page=1', status: 500 });
  await choose(all, 'Annual report.pdf', 'Delete');
  await all.getByRole('button', { name: 'Try again' }).waitFor();
  expect(await card(all, 'Annual report.pdf').count()).toBe(0);
});

test('the preview shows the document, or why it cannot', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('404 (Not Found)');
  await openSignedIn(page, school, 'student', '/students-document-all-search');
  const { search } = listsOf(page);
  const open = async (name: string) => {
    await field(search).fill(name);
    await card(search, name).getByText(name).click();
  };
  const close = () => page.getByRole('button', { name: 'Close' }).click();
  // Looked up again at each use, so it fits every preview that follows. The exact name excludes
  // the buttons on the cards, which also contain the file name.
  const download = page.getByRole('button', { name: 'Download', exact: true });

  // The page empties the field when it opens.
  await card(search, 'Yearbook.pdf').waitFor();
  await open('Letter from the printer.pdf');
  await page.locator('.textLayer').getByText('Letter from the printer').waitFor();
  const tab = page.waitForEvent('popup');
  await page.locator('.annotationLayer a').click();
  await (await tab).close();
  await close();

  await open('Damaged letter.pdf');
  await toast(page, 'Failed to load PDF. Please try again.');
  await expect.poll(() => download.isDisabled()).toBe(true);
  await close();

  await open('Lost letter.jpg');
  await toast(page, 'Image failed to load.');
  await close();

  // A reply that reports success but has no address for the file. The app has to treat it like a
  // failure and offer another try.
  const nowhere = { content_type: 'application/pdf', name: 'Passport.pdf', url: null };
  school.faults.add({
    path: 'api/documents',
    status: 200,
    body: { status: true, document: nowhere },
  });
  await open('Passport.pdf');
  await toast(page, 'Failed to load document.');
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  await close();

  school.faults.add({ path: 'api/documents', status: 0 });
  await open('Passport.pdf');
  await toast(page, 'Network error. Please check your connection.');
  await expect.poll(() => download.isDisabled()).toBe(true);
  // The lost connection affected one request only, so this attempt loads the document and makes
  // the download available again.
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.locator('.textLayer').getByText('Passport').waitFor();
  await expect.poll(() => download.isEnabled()).toBe(true);
});

test('the user can change the name and category of a document in each list', async ({
  page,
  school,
}) => {
  const { all, category, search } = await openAsMother(page, school);
  // Enters the name with a blank on either side, such as ' First.pdf ', and picks the new category
  // by its exact name, because 'Term 1' is also the beginning of 'Term 16'.
  const change = async (list: Locator, from: string, to: string, term: string) => {
    await choose(list, from, 'Edit');
    await page.getByRole('textbox', { name: 'Document Name' }).fill(` ${to} `);
    await page.locator('ion-select').click();
    await page.getByRole('radio', { name: term, exact: true }).click();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await page.getByRole('button', { name: 'Update Document' }).click();
    await toast(page, 'Document updated successfully!');
    // Looks in the main list even when the change was made in the category or the search, so a
    // change has to reach the lists below the current one.
    await all.locator('section').filter({ hasText: term }).getByText(to, { exact: true }).waitFor();
  };
  await change(all, 'Annual report.pdf', 'First.pdf', 'Term 1');
  await all.getByRole('button', { name: 'See All' }).first().click();
  await change(category, 'Weekly report 9.pdf', 'Second.pdf', 'Term 2');
  await field(all).click();
  await change(search, 'Weekly report 2.pdf', 'Third.pdf', 'Term 3');
});

test('after a lost reply, the page asks before it closes, even with the old name', async ({
  page,
  school,
}) => {
  const { all } = await openAsMother(page, school);
  await choose(all, 'Annual report.pdf', 'Edit');
  const name = page.getByRole('textbox', { name: 'Document Name' });
  await name.fill('Certificate.pdf');
  school.faults.add({ path: 'api/documents', method: 'PUT', status: 0, afterStoring: true });
  await page.getByRole('button', { name: 'Update Document' }).click();
  await toast(page, 'Failed to update document. Please try again.');
  // Back at the name the form had when it opened, while the school already stores
  // 'Certificate.pdf'. A comparison with the opening values alone would find no change and close
  // without the question.
  await name.fill('Annual report.pdf');
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByText('Discard changes ?').waitFor();
  await page.getByRole('button', { name: 'Discard' }).click();
  await card(all, 'Certificate.pdf').waitFor();
});

test('after a return to a document during a save, the form has what the school has stored', async ({
  page,
  school,
}) => {
  const { all } = await openAsMother(page, school);
  const name = page.getByRole('textbox', { name: 'Document Name' });
  // Leaves the form while its save is still held, opens the same document again and only then lets
  // the reply go. Without a status the save succeeds. The document is chosen by its old name,
  // because the list can't know the new one yet.
  const saveAndReturn = async (from: string, to: string, status?: number) => {
    await name.fill(to);
    const reply = school.faults.hold('api/documents', { method: 'PUT', status });
    await page.getByRole('button', { name: 'Update Document' }).click();
    await reply.arrived;
    // The loader covers the button a moment later.
    await page.getByRole('button', { name: 'Close' }).dispatchEvent('click');
    await page.getByRole('button', { name: 'Leave' }).click();
    await choose(all, from, 'Edit');
    // The form has to be open before the release, or it could simply load the finished result
    // instead of meeting the reply of the earlier save.
    await page.getByText('Edit student documents').waitFor();
    reply.release();
  };
  await choose(all, 'Annual report.pdf', 'Edit');
  await saveAndReturn('Annual report.pdf', 'Certificate.pdf');
  await expect.poll(() => name.inputValue()).toBe('Certificate.pdf');
  // This save fails, so 'Diploma.pdf' is never stored and the form has to show the name from the
  // save before.
  await saveAndReturn('Certificate.pdf', 'Diploma.pdf', 500);
  await toast(page, 'Failed to update document. Please try again.');
  await expect.poll(() => name.inputValue()).toBe('Certificate.pdf');
});
