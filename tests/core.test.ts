/*
 * Drives the app in a browser page against a local school, and checks what the user sees and which
 * requests leave the phone. A test first prepares its surroundings: answers of the phone's
 * plugins, faults or held replies of the school, values in the browser. Only then does it sign in
 * and act, because the app meets these things while it starts. Effects come later than the taps
 * that cause them, so most checks poll the page, the phone's recorded calls or the growing
 * requests array.
 */
import { describe } from 'vitest';
import type { HeldReply } from '../local-school/faults.ts';
import { readSettings } from '../tools/build-settings.ts';
import { address, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

// The rows differ only in the phone's answer to Filesystem.stat: an empty reply leads to the home
// tab, an error to the tutorial, although a user is signed in both times.
test.for([
  { when: 'at its next start', stat: {}, opens: '/tabs/home' },
  { when: 'after a new installation', stat: { error: 'no such file' }, opens: '/tutorial' },
])('the app on an iPhone opens $opens $when', async ({ stat, opens }, { page, school }) => {
  await installOnPhone(page, 'ios', { 'Filesystem.stat': stat });
  await openSignedIn(page, school, 'teacher');
  await expect.poll(() => address(page)).toBe(opens);
});

test('sends the school and the directory different headers', async ({ page, requests }) => {
  // Gives undefined for each header until a matching request exists, and null for a header that
  // the request lacks. The null expected below thus proves that a request went out without
  // Authorization.
  const headersTo = (path: string) => {
    const headers = requests.find(({ url }) => url.includes(path))?.headers;
    return ['Authorization', 'X-Client', 'Accept'].map((name) => headers?.get(name));
  };
  const { DIRECTORY_APP_TOKEN, SCHOOL_GROUP_IDENTITY } = readSettings('local').AppSettings;
  const accept = 'application/json; version=1;';
  await page.goto('/');
  await expect
    .poll(() => headersTo('/schools/details.json'))
    .toEqual([null, 'identity=riverside;', accept]);
  await expect
    .poll(() => headersTo('/available_languages'))
    .toEqual([`Bearer ${DIRECTORY_APP_TOKEN}`, `identity=${SCHOOL_GROUP_IDENTITY};`, accept]);
});

test('registers the phone for pushes until the user signs out', async ({
  page,
  school,
  requests,
}) => {
  const requestsTo = (path: string) =>
    requests
      .filter(({ method, url }) => method !== 'OPTIONS' && url.includes(path))
      .map(({ method, url }) => `${method} ${url.split('/api/')[1]}`);
  const phone = await installOnPhone(page, 'android', {
    // The token from the last start, which the school already knows.
    'FirebaseMessaging.getToken': { token: 'a+b' },
  });
  const device = { device_id: 'a+b', device_type: 'android' };
  // Runs in the browser before the app's own scripts, so the app finds the device at its start.
  // The function can't see the test's variables, hence the text is an argument.
  await page.addInitScript(
    (text) => localStorage.setItem('store.device', text),
    JSON.stringify(device),
  );
  await openSignedIn(page, school, 'teacher');
  const address = 'mobile_devices?device_id=a%2Bb&device_type=android';
  await expect.poll(() => requestsTo('mobile_devices')).toEqual([`POST ${address}`]);
  const request = requests.find(({ url }) => url.includes('mobile_devices'))!;
  expect(await request.json()).toEqual({
    ...device,
    api_version: 1,
    app_push_notification_version: 3,
    app_version: '4.2.0',
    app_version_code: '420',
    is_firebase_json_available: true,
    os_version: '16',
    os_version_full: '16.1',
  });

  // Empties the shared array in place, because later requests are added to this same array. The
  // next check then sees only what was sent after this point.
  requests.length = 0;
  await phone.emit('FirebaseMessaging.tokenReceived', { token: 'new' });
  await expect
    .poll(() => requestsTo('mobile_devices'))
    .toEqual(['POST mobile_devices?device_id=new&device_type=android']);

  requests.length = 0;
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('LOG OUT').click();
  await page.waitForURL('**/tutorial');
  // Joining two filtered lists puts the device first whatever the real order was. The check proves
  // that both deletions were sent, not which came first.
  await expect
    .poll(() => [...requestsTo('mobile_devices'), ...requestsTo('app_tokens')])
    .toEqual(['DELETE mobile_devices/new?device_type=android', 'DELETE app_tokens/202']);
});

test('reads the store of an Android phone only once, and deletes an account in one step', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('LOG OUT').click();
  await page.waitForURL('**/tutorial');
  expect(await phone.calls('SecureStorage.internalGetItem')).toHaveLength(1);
  const saves = (await phone.calls('SecureStorage.internalSetItem')) as { data: string }[];
  // Counts how many of the four account entries each save contains. The set ignores order and
  // repetition: counts of 0, 4, 4, 0 pass, but a single 2 would mean that an account was written
  // or deleted in pieces.
  const signedIn = saves.map(({ data }) => {
    const store = JSON.parse(data) as object;
    return ['accesstoken', 'userrole', 'user', 'accounts'].filter((key) => key in store).length;
  });
  expect(new Set(signedIn)).toEqual(new Set([4, 0]));
});

test('asks before unsaved changes get lost, and closes the question with the page', async ({
  page,
  school,
}) => {
  const openForm = async () => {
    // Presses Enter instead of tapping: the button is where "Back" was, and the app ignores quick second taps.
    await page.getByRole('button', { name: 'Menu' }).press('Enter');
    await page.getByText('Notification Settings').click();
  };
  await openSignedIn(page, school, 'teacher');
  await openForm();
  await page.getByRole('switch').first().click();
  const question = page.getByText('Discard changes ?');
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click();
  await question.waitFor();
  // Goes back in the browser's history while the question is still open, so the question must not
  // stay behind on the home tab.
  await page.goBack();
  await page.waitForURL('**/tabs/home');
  await question.waitFor({ state: 'detached' });

  await openForm();
  await page.getByRole('switch').first().click();
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.waitForURL('**/tabs/home');
});

test('loads one more page of an endless list each time the user scrolls to its end', async ({
  page,
  school,
  requests,
}) => {
  const loadedPages = () => requests.filter(({ url }) => url.includes('api/galleries?')).length;
  // Each reply brings the same ids 0 to 29. As scrollTo accepts only one match, the list has to
  // show a repeated album once.
  const albums = Array.from({ length: 30 }, (_, id) => ({ id, name: `Album ${id}` }));
  school.faults.add({ path: 'api/galleries?', status: 200, body: { albums }, times: 99 });
  await openSignedIn(page, school, 'guardian', '/gallery');
  const scrollTo = (name: string) => page.getByText(name, { exact: true }).scrollIntoViewIfNeeded();
  for (const pages of [2, 3, 4]) {
    await scrollTo('Album 29');
    await expect.poll(loadedPages).toBe(pages);
    await page.locator('list-end ion-spinner').waitFor({ state: 'detached' });
    await scrollTo('Album 0');
    // The browser reports the end as left only after it has drawn the top of the list.
    await page.evaluate(
      () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
    );
  }
});

test('shows more rows of a long list while the user scrolls, up to the last row', async ({
  page,
  school,
}) => {
  const replies = Array.from({ length: 100 }, (_, id) => ({
    id,
    body: `Reply ${id}`,
    user: 'Ann',
  }));
  school.faults.add({ path: '/replies', status: 200, body: { success: true, replies } });
  const data = { id: 1, body: 'Why?', user: 'Ann' };
  await page.addInitScript((state) => history.replaceState(state, ''), { data });
  await openSignedIn(page, school, 'teacher', '/comments-reply-section');
  const shown = page.locator('comment-text.reply');
  await expect.poll(() => shown.count()).toBe(30);
  // The list begins with 30 of 100 rows. Rows 29, 59 and 89 each end a block of 30, and scrolling
  // to one brings the next block; the last block has only 10 rows.
  for (const last of [29, 59, 89, 99])
    await page.getByText(`Reply ${last}`, { exact: true }).scrollIntoViewIfNeeded();
  await expect.poll(() => shown.count()).toBe(100);
});

describe('on a phone with three schools', () => {
  test.override({ build: 'local-group' });

  test('keeps the requests and the data of schools apart when the user changes schools quickly', async ({
    page,
    school,
    requests,
  }) => {
    const phone = await installOnPhone(page, 'android');
    // Replaces the page's timers before the app sets any, so that runFor can pass five seconds at
    // once.
    await page.clock.install();
    await openSignedIn(page, school, ['teacher', 'teacher@hilltop', 'teacher@alnoor']);
    const changeTo = async (id: number) => {
      await phone.tapPush({ target: 'news', school_id: id });
      await page.clock.runFor(5000);
    };
    const [riverside, hilltop, alnoor] = school.schools;
    await expect.poll(() => phone.calls('FirebaseMessaging.getToken')).toHaveLength(1);
    let previousReplies: HeldReply[] = [];
    let currentReplies: HeldReply[] = [];
    // Releases the replies of a round only two rounds later, so each change happens while the
    // previous school's requests are still open. In the third round, for example, alnoor's replies
    // from the first are released just before the change to hilltop. After the loop,
    // previousReplies belongs to alnoor and currentReplies to hilltop.
    for (const { id } of [alnoor, riverside, hilltop, riverside, alnoor, hilltop]) {
      previousReplies.forEach((reply) => reply.release());
      previousReplies = currentReplies;
      currentReplies = ['dashboard', 'me.json', 'details.json'].map((path) =>
        school.faults.hold(path),
      );
      await changeTo(id);
      await Promise.all(currentReplies.map((reply) => reply.arrived));
    }
    currentReplies.forEach((reply) => reply.release());
    await page.getByRole('heading', { name: 'Marcus Doyle' }).waitFor();
    await page.getByRole('link', { name: 'Gradebook' }).waitFor();

    // Listens before the release, or the response could pass unnoticed. It belongs to alnoor and
    // must not replace hilltop's stored name.
    const late = page.waitForResponse('**/schools/details.json');
    previousReplies.forEach((reply) => reply.release());
    await (await late).finished();
    await expect
      .poll(() => page.evaluate(() => localStorage['store.SCHOOL_NAME'] as string))
      .toContain(hilltop.title);

    // Looks up the account that owns each request's token and compares its school with X-Client.
    // Requests without a token don't count, but a token without an owner is compared with
    // 'identity=undefined;' and so gets reported.
    const misdirected = requests.filter(({ headers }) => {
      const token = /token=(.*);/.exec(headers.get('Authorization') ?? '')?.[1];
      const owner = school.schools.find(({ accounts }) =>
        accounts.some(({ access_token }) => access_token === token),
      );
      return token && headers.get('X-Client') !== `identity=${owner?.client_id};`;
    });
    expect(misdirected.map(({ url }) => url)).toEqual([]);
  });
});
