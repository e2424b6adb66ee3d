import { readSettings } from '../tools/build-settings.ts';
import { expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

test.for([
  { state: 'kept', stat: {}, address: '/tabs/home' },
  { state: 'installed anew', stat: { error: 'no such file' }, address: '/tutorial' },
])(
  'an iPhone’s app that was $state opens $address',
  async ({ stat, address }, { page, school }) => {
    await installOnPhone(page, 'ios', { 'Filesystem.stat': stat });
    await openSignedIn(page, school, 'teacher');
    await expect.poll(() => new URL(page.url()).pathname).toBe(address);
  },
);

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
