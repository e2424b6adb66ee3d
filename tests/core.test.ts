import { describe } from 'vitest';
import type { HeldReply } from '../local-school/faults.ts';
import { readSettings } from '../tools/build-settings.ts';
import { address, expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

test.for([
  { state: 'kept', stat: {}, opens: '/tabs/home' },
  { state: 'installed anew', stat: { error: 'no such file' }, opens: '/tutorial' },
])('an iPhone’s app that was $state opens $opens', async ({ stat, opens }, { page, school }) => {
  await installOnPhone(page, 'ios', { 'Filesystem.stat': stat });
  await openSignedIn(page, school, 'teacher');
  await expect.poll(() => address(page)).toBe(opens);
});

test('the school and the directory get headers of their own', async ({ page, requests }) => {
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

test('the school knows the phone for its pushes until the user signs out', async ({
  page,
  school,
  requests,
}) => {
  const about = (path: string) =>
    requests
      .filter(({ method, url }) => method !== 'OPTIONS' && url.includes(path))
      .map(({ method, url }) => `${method} ${url.split('/api/')[1]}`);
  const phone = await installOnPhone(page, 'android', {
    // The same as at the last start.
    'FirebaseMessaging.getToken': { token: 'a+b' },
  });
  const device = { device_id: 'a+b', device_type: 'android' };
  await page.addInitScript(
    (text) => localStorage.setItem('store.device', text),
    JSON.stringify(device),
  );
  await openSignedIn(page, school, 'teacher');
  const address = 'mobile_devices?device_id=a%2Bb&device_type=android';
  await expect.poll(() => about('mobile_devices')).toEqual([`POST ${address}`]);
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

  requests.length = 0;
  await phone.emit('FirebaseMessaging.tokenReceived', { token: 'new' });
  await expect
    .poll(() => about('mobile_devices'))
    .toEqual(['POST mobile_devices?device_id=new&device_type=android']);

  requests.length = 0;
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('LOG OUT').click();
  await page.waitForURL('**/tutorial');
  await expect
    .poll(() => [...about('mobile_devices'), ...about('app_tokens')])
    .toEqual(['DELETE mobile_devices/new?device_type=android', 'DELETE app_tokens/202']);
});

test('an Android phone deciphers its store once, and is never left with half a sign-out', async ({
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
  const signedIn = saves.map(({ data }) => {
    const store = JSON.parse(data) as object;
    return ['accesstoken', 'userrole', 'user', 'accounts'].filter((key) => key in store).length;
  });
  expect(new Set(signedIn)).toEqual(new Set([4, 0]));
});

test('what a page has opened above itself goes with it, and changes only with a word', async ({
  page,
  school,
}) => {
  const openForm = async () => {
    // It stands where "Back" has just been tapped: a tap so soon would pass for the second there.
    await page.getByRole('button', { name: 'Menu' }).press('Enter');
    await page.getByText('Notification Settings').click();
  };
  await openSignedIn(page, school, 'teacher');
  await openForm();
  await page.getByRole('switch').first().click();
  const question = page.getByText('Discard changes ?');
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click();
  await question.waitFor();
  await page.goBack();
  await page.waitForURL('**/tabs/home');
  await question.waitFor({ state: 'detached' });

  await openForm();
  await page.getByRole('switch').first().click();
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.waitForURL('**/tabs/home');
});

test('a list without an end asks again only when the user comes back to it', async ({
  page,
  school,
  requests,
}) => {
  const asked = () => requests.filter(({ url }) => url.includes('api/galleries?')).length;
  const albums = Array.from({ length: 30 }, (_, id) => ({ id, name: `Album ${id}` }));
  school.faults.add({ path: 'api/galleries?', status: 200, body: { albums }, times: 99 });
  await openSignedIn(page, school, 'guardian', '/gallery');
  const see = (name: string) => page.getByText(name, { exact: true }).scrollIntoViewIfNeeded();
  for (const pages of [2, 3, 4]) {
    await see('Album 29');
    await expect.poll(asked).toBe(pages);
    await page.locator('list-end ion-spinner').waitFor({ state: 'detached' });
    await see('Album 0');
  }
});

test('a long list that came in one reply grows as the user scrolls, to its last row', async ({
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
  for (const last of [29, 59, 89, 99])
    await page.getByText(`Reply ${last}`, { exact: true }).scrollIntoViewIfNeeded();
  await expect.poll(() => shown.count()).toBe(100);
});

describe('on a phone with three schools', () => {
  test.override({ build: 'local-group' });

  test('no school hears of another, waits for it or shows its data, however quickly they change', async ({
    page,
    school,
    requests,
  }) => {
    const phone = await installOnPhone(page, 'android');
    await page.clock.install();
    await openSignedIn(page, school, ['teacher', 'teacher@hilltop', 'teacher@alnoor']);
    const changeTo = async (id: number) => {
      await phone.tapPush({ target: 'news', school_id: id });
      await page.clock.runFor(5000);
    };
    const [riverside, hilltop, alnoor] = school.schools;
    await expect.poll(() => phone.calls('FirebaseMessaging.getToken')).toHaveLength(1);
    let former: HeldReply[] = [];
    let current: HeldReply[] = [];
    for (const { id } of [alnoor, riverside, hilltop, riverside, alnoor, hilltop]) {
      former.forEach((reply) => reply.release());
      former = current;
      current = ['dashboard', 'me.json', 'details.json'].map((path) => school.faults.hold(path));
      await changeTo(id);
      await Promise.all(current.map((reply) => reply.asked));
    }
    current.forEach((reply) => reply.release());
    await page.getByRole('heading', { name: 'Marcus Doyle' }).waitFor();
    await page.getByRole('link', { name: 'Gradebook' }).waitFor();

    const late = page.waitForResponse('**/schools/details.json');
    former.forEach((reply) => reply.release());
    await (await late).finished();
    await expect
      .poll(() => page.evaluate(() => localStorage['store.SCHOOL_NAME'] as string))
      .toContain(hilltop.title);

    const strays = requests.filter(({ headers }) => {
      const token = /token=(.*);/.exec(headers.get('Authorization') ?? '')?.[1];
      const owner = school.schools.find(({ accounts }) =>
        accounts.some(({ access_token }) => access_token === token),
      );
      return token && headers.get('X-Client') !== `identity=${owner?.client_id};`;
    });
    expect(strays.map(({ url }) => url)).toEqual([]);
  });
});
