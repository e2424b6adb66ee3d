import type { Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import { accountOf, address, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { toast } from './screen.ts';

/** What the cards of the dashboard say, each in one line. */
const cards = (page: Page) =>
  page
    .locator('page-home nav a')
    .evaluateAll((links) =>
      links.map((link) => (link as HTMLElement).innerText.replace(/\s+/g, ' ').trim()),
    );

const roles = [
  {
    who: 'admin',
    sees: [/^Leave Requests Pending \d+ Approve Leaves$/, /^Analytics and Reports$/, /^My Leaves$/],
    misses: /Fees|Exam|Subjects|Documents/,
  },
  {
    who: 'teacher',
    sees: [
      /^Timetable 4 classes Current Class .+ 08:15 AM - 09:00 AM$/,
      /^Gradebook$/,
      /^Attendance$/,
    ],
    misses: /Leave Requests|Analytics|Gate|Fees/,
  },
  {
    who: 'gate',
    sees: [/^Timetable No classes$/, /^Gate Management$/, /^Gallery 2 new Albums$/],
    misses: /Attendance|Gradebook|Assignments/,
  },
  {
    who: 'student',
    sees: [/^Online Exam$/, /^My Subjects$/, /^Student Documents$/],
    misses: /Leaves|Logs|Gate|Analytics/,
  },
  {
    who: 'guardian',
    sees: [/^Fees/, /^Assignments \(Archived\)$/, /^Exam Reports$/],
    misses: /Online Exam|Leaves|Logs/,
  },
];

test.for(roles)('a day begins for: $who', async ({ who, sees, misses }, { page, school }) => {
  // Monday, in the first lesson.
  vi.setSystemTime(new Date(2026, 9, 5, 8, 30));
  onTestFinished(() => void vi.useRealTimers());
  await openSignedIn(page, school, who);
  for (const card of sees)
    await expect.poll(() => cards(page)).toContainEqual(expect.stringMatching(card));
  expect((await cards(page)).filter((card) => misses.test(card))).toEqual([]);
});

test('a launch asks once for what the dashboard shows, before the page is there', async ({
  page,
  school,
  requests,
}) => {
  const answer = school.faults.hold('students/dashboard');
  const code = Promise.withResolvers<void>();
  await page.route(/home-[\w-]+\.js/, (route) => code.promise.then(() => route.continue()));
  await openSignedIn(page, school, 'student');
  await answer.arrived;
  code.resolve();
  await page.locator('page-home .coming').waitFor();
  answer.release();
  await expect.poll(() => cards(page)).toContain('My Subjects');
  expect(requests.filter(({ url }) => url.includes('dashboard'))).toHaveLength(1);
});

test('who comes again finds his cards at once, and what waits there as soon as the server says it', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'admin');
  const card = page.locator('feature-card', { hasText: 'Gallery' });
  await card.getByText('new Album').waitFor();
  await page.locator('partner-cards').waitFor();
  const top = async () => (await card.boundingBox())!.y;
  const place = await top();

  const reply = school.faults.hold('dashboard');
  await page.reload();
  await card.waitFor();
  await expect.poll(() => card.getByText('new Album').count()).toBe(0);
  // No other card may come below the finger with the answer.
  expect(Math.abs((await top()) - place)).toBeLessThan(40);
  reply.release();
  await card.getByText('new Album').waitFor();
});

test('a launch shows the cards of the last visit before the app runs, where they stay; one that is tapped opens', async ({
  page,
  school,
}) => {
  // The gate keeper's library is closed: what is said of it takes room too.
  await openSignedIn(page, school, 'gate');
  await page.getByText('new Album').waitFor();
  const cards = page.locator('feature-card a');
  const places = () =>
    cards.evaluateAll((links) =>
      links.map((link) => ({
        way: link.getAttribute('href'),
        top: link.getBoundingClientRect().top,
      })),
    );
  const before = await places();

  const code = Promise.withResolvers<void>();
  await page.route(/main-[\w-]+\.js/, (route) => code.promise.then(() => route.continue()));
  await page.goto('/', { waitUntil: 'commit' });
  await cards.first().waitFor();
  for (const [index, { way, top }] of (await places()).entries()) {
    expect(way).toBe(before[index].way);
    expect(Math.abs(top - before[index].top)).toBeLessThan(20);
  }
  await page.getByText('Gallery').tap();
  code.resolve();
  await expect.poll(() => address(page)).toBe('/gallery');
});

test('a closed feature says why, and leads nowhere', async ({ page, school }) => {
  await openSignedIn(page, school, 'gate');
  await page.getByText('closed for stocktaking').waitFor();
  await page.getByText('Library', { exact: true }).click({ force: true });
  expect(address(page)).toBe('/tabs/home');
});

test('a swap to the other ward leaves nothing of the first', async ({ page, school }) => {
  const [first, second] = accountOf(school, 'guardian').students;
  const answer = (full_name: string, fees: number, subject_name: string) => ({
    status: 200,
    body: {
      fees,
      // The login's own name: the screen is about the ward.
      full_name: 'Somebody else',
      news: {},
      timetables: { total: 1, periods: [{ subject_name, start_time: '9', end_time: '10' }] },
      links: { fees: { access: true, disabled_reason: full_name } },
    },
  });
  school.faults.add({ path: 'students/dashboard', ...answer(first.full_name, 3, 'Chemistry') });
  await openSignedIn(page, school, 'guardian');
  await page.getByText('Chemistry').waitFor();

  // A refresh for the first ward is still under way when the user swaps.
  const late = school.faults.hold('students/dashboard', answer(first.full_name, 4, 'Biology'));
  await page.getByRole('button', { name: 'Refresh' }).click();
  await late.arrived;
  const next = school.faults.hold('students/dashboard', answer(second.full_name, 0, 'Art'));
  await page.getByRole('button', { name: 'Menu' }).click();
  await page
    .getByRole('button', { name: new RegExp(first.full_name) })
    .last()
    .click();
  await page.getByRole('button', { name: 'SWAP PROFILE' }).click();
  await next.arrived;

  await expect.poll(() => page.locator('page-home').innerText()).toContain(second.full_name);
  late.release();
  await expect
    .poll(() => page.locator('page-home').innerText())
    .not.toMatch(/Chemistry|Biology|dues/);
  next.release();
  await page.getByText('Art', { exact: true }).waitFor();
  await expect
    .poll(() => page.locator('page-home').innerText())
    .not.toMatch(/Chemistry|Biology|dues|else/);
  const stored = await page.evaluate(() => ({ ...localStorage }));
  expect(stored['store.links']).toContain(second.full_name);
  expect(stored['store.user']).toContain(second.full_name);
});

test('a return shows at once what stood there, and then what is new', async ({ page, school }) => {
  await openSignedIn(page, school, 'admin');
  await page.getByRole('link', { name: 'Gradebook' }).click();
  await expect.poll(() => address(page)).toBe('/gradebook');

  const fresh = school.faults.hold('employees/dashboard', {
    status: 200,
    body: { success: true, leave_requests: { pending_count: 7 } },
  });
  await page.goBack();
  await fresh.arrived;
  await page.getByText(/Pending \d+/).waitFor();
  fresh.release();
  await page.getByText('Pending 7').waitFor();
  // What the new reply does not mention stays.
  await expect.poll(() => cards(page)).toContain('Library');
});

test('who comes back to the app a lesson later finds what is on now', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Gradebook' }).waitFor();

  school.faults.add({
    path: 'employees/dashboard',
    status: 200,
    body: { success: true, gallery: 5 },
  });
  await page.clock.setFixedTime(Date.now() + 45 * 60 * 1000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText('5 new Albums').waitFor();
});

test('a dashboard that did not come is asked for again', async ({ page, school }) => {
  school.faults.add({ path: 'employees/dashboard', status: 500 });
  await openSignedIn(page, school, 'teacher');
  await toast(page, 'Something went wrong. Please try again later.');
  await expect.poll(() => cards(page)).toEqual([]);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('link', { name: 'Gradebook' }).waitFor();
});

test('who is told that something is missing beside the cards has them all the same', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'unread_count', status: 500 });
  await openSignedIn(page, school, 'teacher');
  await toast(page, 'Something went wrong');
  await expect.poll(() => cards(page)).toContain('Gradebook');
});

test.for(['/', '/gallery', '/albums/1', '/contact-admin'])(
  'a refusal is no empty page: %s',
  async (path, { page, school }) => {
    for (const asked of ['students/dashboard', 'api/galleries', 'schools/details'])
      school.faults.add({ path: asked, status: 200, body: { success: false }, times: 2 });
    await openSignedIn(page, school, 'guardian', path);
    await page.getByRole('button', { name: 'Try again' }).waitFor();
    await expect.poll(() => page.getByText(/No albums|Photos|No classes/).count()).toBe(0);
  },
);

test.for([401, 403])(
  'whom his home refuses with %i is signed out',
  async (status, { page, school }) => {
    // The landing page asks once more, and would lead back to a home that is open again.
    school.faults.add({ path: 'employees/dashboard', status, times: 2 });
    await openSignedIn(page, school, 'teacher');
    await toast(page, 'Session expired');
    await expect.poll(() => address(page)).toBe('/tutorial');
  },
);

test('whom another page refuses is back at home, and reads why', async ({ page, school }) => {
  school.faults.add({ path: 'api/galleries', status: 403 });
  await openSignedIn(page, school, 'teacher', '/gallery');
  await toast(page, 'This page is not available to you.');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});

test('a refusal of anything else closes no door', async ({ page, school }) => {
  const refusal = school.faults.hold('unread_count', { status: 403 });
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Gradebook' }).waitFor();
  const reply = page.waitForResponse(/unread_count/);
  refusal.release();
  await (await reply).finished();
  await page.getByRole('link', { name: 'Notifications', exact: true }).click();
  await expect.poll(() => address(page)).toBe('/notification/0');
});

test('whom the server no longer knows is signed out', async ({ page, school }) => {
  school.faults.add({ path: 'employees/me.json', status: 200, body: { success: false } });
  await openSignedIn(page, school, 'teacher');
  await expect.poll(() => address(page)).toBe('/tutorial');
  expect(await page.evaluate(() => localStorage['store.accesstoken'] as unknown)).toBeUndefined();
});

test('the bell counts what is unread, until the inbox has been opened', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('link', { name: 'Notifications 3' }).click();

  await page.getByText('approved your leave').first().waitFor();
  // A link in the text would lead out of the app; the row leads to the announcement.
  await page.getByText('riverside.example/news').first().click();
  await expect.poll(() => address(page)).toBe('/announcements-details');
  await page.goBack();
  const end = page.getByText('No more notifications');
  await expect
    .poll(async () => {
      await page.locator('list-end').scrollIntoViewIfNeeded();
      return end.isVisible();
    })
    .toBe(true);
  await expect.poll(() => page.locator('page-notification ion-item').count()).toBe(34);

  await page.locator('page-notification').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('link', { name: 'Notifications', exact: true }).waitFor();
});

test('a notification that arrives is unread, and so is what was before', async ({
  page,
  school,
}) => {
  const inbox = (...names: (string | number)[]) => ({
    path: 'api/notifications?page=1',
    status: 200,
    body: { notifications: names.map((initiator) => ({ initiator, content: 'Hello' })) },
  });
  const phone = await installOnPhone(page, 'android');
  // A name of digits may come as a number.
  school.faults.add(inbox('Library', 5, 'Office'));
  await openSignedIn(page, school, 'teacher', '/notification/2');
  const unread = page.locator('page-notification .unread h2');
  await expect.poll(() => unread.allTextContents()).toEqual(['Library', '5']);
  school.faults.add(inbox('Head', 'Library', 5, 'Office'));
  await phone.emit('PushNotifications.pushNotificationReceived', {
    data: { target: 'message', user_ids: [accountOf(school, 'teacher').user_id] },
  });
  await expect.poll(() => unread.allTextContents()).toEqual(['Head', 'Library', '5']);
});
