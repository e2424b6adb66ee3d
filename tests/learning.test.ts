import type { Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import { address, anotherPhone, expect, openSignedIn, test } from './fixtures.ts';
import { back, button, tapTwice, toast } from './screen.ts';

const courses = (page: Page) => page.locator('page-learning ion-card');

async function openCourses(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).first().click();
  await page.locator('ion-menu').getByText('Learn', { exact: true }).click();
  await courses(page).first().waitFor();
}

async function openCourse(page: Page, name = 'Light and shadow') {
  await courses(page).filter({ hasText: name }).click();
  await page.locator('page-course-detail ion-card').first().waitFor();
}

const reader = (page: Page) => page.locator('page-reader');
const posts = (page: Page) => reader(page).locator('vobly-post');

/** Opens what is said about the first lecture. */
async function openDiscussion(page: Page) {
  await openCourse(page);
  await page.getByRole('button', { name: 'What light is' }).click();
  await reader(page).getByText('Discussions').click();
  await posts(page).first().waitFor();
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

  // After a month, the token cannot be renewed, and the school has new keys.
  letTokensEnd();
  school.faults.add({ path: 'oauth/token', status: 400 });
  school.faults.add({ path: 'app_login', status: 403 });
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
  await expect
    .poll(() => page.locator('ion-menu').getByText('Learn', { exact: true }).count())
    .toBe(0);
});

test('a learner reads on, marks what he has done, and takes the quiz', async ({
  page,
  school,
  expectedFaults,
}) => {
  // The local school lives at the address of the app, as no true service does.
  expectedFaults.push('can escape its sandboxing');
  // What a lecture has tried.
  expectedFaults.push('inline event handler', 'pages/x');
  await openSignedIn(page, school, 'student', '/tabs/learn');
  await openCourse(page);
  await page.getByRole('button', { name: 'Colours' }).click();
  await page.getByRole('button', { name: 'Start Course' }).click();
  const next = page.getByRole('button', { name: 'Next' });
  for (const lecture of ['What light is', 'In straight lines', 'The pinhole camera']) {
    await reader(page).getByRole('heading', { name: lecture, level: 1 }).last().waitFor();
    await expect.poll(() => next.count()).toBe(0);
    // The second tap must not hit "Mark Incomplete".
    await tapTwice(button(page, 'Mark Complete'));
    await next.click();
  }
  const quiz = reader(page).frameLocator('iframe');
  await quiz.getByLabel('8 minutes').check();
  await quiz.getByRole('button', { name: 'Hand in' }).click();
  await next.click();
  await page.getByRole('button', { name: 'Mark Complete' }).waitFor();

  await back(page, 'page-reader');
  await page.getByRole('button', { name: 'Yes' }).click();
  await page.getByRole('button', { name: 'Continue' }).waitFor();
  const marks = page.locator('page-course-detail li');
  await expect.poll(() => marks.getByLabel('Completed', { exact: true }).count()).toBe(4);
  // Both topics are open, as he left them.
  await expect.poll(() => marks.count()).toBe(9);
});

test('a lecture keeps its formulas and drawings, leads within itself, and runs as its words do', async ({
  page,
  school,
}) => {
  await page.context().route('https://light.example/**', (route) => route.fulfill({ body: '' }));
  await openSignedIn(page, school, 'student');
  await openCourses(page);
  await openCourse(page);
  await page.getByRole('button', { name: 'Colours' }).click();
  await page.getByRole('button', { name: 'Shadows' }).click();
  const heading = reader(page).getByRole('heading', { name: 'How long' });
  await reader(page).getByRole('link', { name: 'How long' }).click();
  await expect.poll(async () => (await heading.boundingBox())!.y).toBeLessThan(700);
  expect(await reader(page).locator('mfrac').textContent()).toBe('s2');
  const outside = page.waitForEvent('popup');
  await reader(page).getByText('A stick and its shadow').click();
  expect((await outside).url()).toBe('https://light.example/stick');

  await back(page, 'page-reader');
  await page.getByRole('button', { name: 'Yes' }).click();
  await page.getByRole('button', { name: 'الظل' }).click();
  const words = reader(page).getByText('لكل جسم ظل');
  expect(await words.evaluate((line) => getComputedStyle(line).direction)).toBe('rtl');
});

test('a post is kept while the network is away, and a teacher answers it', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('401');
  await openSignedIn(page, school, 'student', '/tabs/learn');
  await openDiscussion(page);
  await reader(page).getByRole('button', { name: 'New Post' }).click();
  const text = page.getByRole('textbox', { name: 'Enter text' });
  const save = page.getByRole('button', { name: 'Save' });
  await text.fill('    ');
  await save.click();
  await toast(page, 'Please write more than blanks.');

  await text.fill('Why is the sky <blue>?');
  school.faults.add({ path: 'posts', method: 'POST', status: 0 });
  await save.click();
  await toast(page, 'Something went wrong');
  await expect.poll(() => text.inputValue()).toBe('Why is the sky <blue>?');
  // Who thinks for long is signed in anew on the way.
  letTokensEnd();
  // The list comes anew from here on; that it doesn't makes nothing unsent.
  school.faults.add({ path: 'posts?page=1', status: 500 });
  await save.click();
  await toast(page, 'Saved');
  await page.getByText('could not be updated').waitFor();
  await button(page, 'Try again').click();
  const question = posts(page).filter({ hasText: 'Why is the sky <blue>?' });
  await question.waitFor();

  const teacher = await anotherPhone(page);
  await openSignedIn(teacher, school, 'teacher', '/tabs/learn');
  await openDiscussion(teacher);
  const seen = posts(teacher).filter({ hasText: 'Why is the sky <blue>?' });
  await seen.getByRole('button', { name: 'Vote up' }).click();
  await seen.getByText('1 (1 Vote)').waitFor();
  const rude = posts(teacher).nth(1);
  const words = await rude.locator('.body').textContent();
  await rude.getByRole('button', { name: 'Delete' }).click();
  await teacher.getByRole('button', { name: 'Yes' }).click();
  await posts(teacher).getByText(words!).waitFor({ state: 'detached' });
  await seen.getByRole('button', { name: '0 Replies' }).click();
  await teacher.getByRole('button', { name: 'New Reply' }).click();
  await teacher.getByRole('textbox').fill('Because of the air.');
  await teacher.getByRole('button', { name: 'Save' }).click();
  await teacher.locator('page-comments').getByText('Because of the air.').waitFor();

  await question.getByRole('button', { name: '0 Replies' }).click();
  await page.locator('page-comments').getByText('Because of the air.').waitFor();
});

test('who votes on a late post and reads its replies finds it where it was', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'student', '/tabs/learn');
  await openDiscussion(page);
  while ((await posts(page).count()) < 40)
    await reader(page).locator('list-end').scrollIntoViewIfNeeded();
  const post = posts(page).nth(39);
  await post.scrollIntoViewIfNeeded();
  const place = await post.boundingBox();
  await post.getByRole('button', { name: 'Vote down' }).click();
  await post.getByRole('button', { name: 'Vote down', pressed: true }).waitFor();
  await expect.poll(() => post.boundingBox()).toEqual(place);

  await post.locator('.body').click();
  const first = page.locator('page-comments vobly-post').first();
  await first.getByRole('button', { name: 'Vote down', pressed: true }).click();
  await first.getByRole('button', { name: 'Vote down', pressed: false }).waitFor();
  await back(page, 'page-comments');
  await post.getByRole('button', { name: 'Vote down', pressed: false }).waitFor();
  await expect.poll(() => post.boundingBox()).toEqual(place);
});

test('a post that was deleted among its replies is gone, whatever the service says of it then', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/tabs/learn');
  await openDiscussion(page);
  const words = (await posts(page).first().locator('.body').textContent())!;
  await posts(page).first().locator('.body').click();
  const thread = page.locator('page-comments');
  await thread.getByRole('button', { name: 'Delete' }).first().click();
  school.faults.add({ path: '/posts/', method: 'GET', status: 500, times: 9 });
  await page.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await thread.waitFor({ state: 'detached' });
  await expect.poll(() => posts(page).getByText(words).count()).toBe(0);
});

test('a note that is read loads nothing, and one that is changed stands in its place', async ({
  page,
  school,
  requests,
}) => {
  await openSignedIn(page, school, 'student', '/tabs/learn');
  await openCourse(page);
  await page.getByRole('button', { name: 'What light is' }).click();
  await reader(page).getByText('Notes').click();
  const add = async (text: string) => {
    await reader(page).getByRole('button', { name: 'New Note' }).click();
    await page.getByRole('textbox').fill(text);
    await page.getByRole('button', { name: 'Save' }).click();
    await reader(page).getByText(text).waitFor();
  };
  await add('Eight minutes.');
  await add('The sun, then the window.');

  // The next page may still be on its way.
  const lists = () => requests.filter(({ url }) => url.includes('/notes?page=1')).length;
  const before = lists();
  await reader(page).getByText('Eight minutes.').click();
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('textbox').fill('Eight minutes and a bit.');
  await page.getByRole('button', { name: 'Save' }).click();
  await reader(page).getByText('Eight minutes and a bit.').waitFor();
  expect(lists()).toBe(before);

  // One that was deleted goes, also where the service can't be asked for it.
  await reader(page).getByText('Eight minutes and a bit.').click();
  await button(page, 'Edit').waitFor();
  school.faults.add({ path: '/notes/', method: 'GET', status: 500 });
  await button(page, 'Delete Note').click();
  await button(page, 'Yes').click();
  await expect.poll(() => reader(page).getByText('Eight minutes').count()).toBe(0);
  await reader(page).getByText('The sun, then the window.').waitFor();
});

test('a video comes while its learner is elsewhere, and plays without a connection', async ({
  page,
  school,
  expectedFaults,
}) => {
  expectedFaults.push('ERR_INTERNET_DISCONNECTED');
  await openSignedIn(page, school, 'student', '/tabs/learn');
  await openCourse(page);
  const course = page.locator('page-course-detail');
  const lecture = course.locator('li').filter({ hasText: 'In straight lines' });
  const download = lecture.getByRole('button', { name: 'Download the video' });
  const video = school.faults.hold('videos/slow');
  await download.click();
  await video.arrived;
  await back(page, 'page-course-detail');
  await openCourse(page);
  await lecture.getByText('0%').waitFor();
  video.release();
  await toast(page, 'File downloaded Sucessfully');

  await course.getByText('More').click();
  await page.getByRole('button', { name: 'Downloads' }).click();
  const videos = page.locator('page-videos');
  const saved = videos.getByRole('button', { name: 'In straight lines' });
  await saved.waitFor();
  await page.context().setOffline(true);
  await saved.click();
  await expect
    .poll(() => videos.locator('video').evaluate((one: HTMLVideoElement) => one.currentTime))
    .toBeGreaterThan(0);

  await videos.getByRole('button', { name: 'Delete' }).click();
  await page.locator('ion-alert').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(() => address(page)).toBe('/tabs/learn/course-details');
});
