import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe } from 'vitest';
import local from '../builds/local.json' with { type: 'json' };
import { address, expect, openSignedIn, openSignedOut, test } from './fixtures.ts';

describe('a build file that is unsound', () => {
  let folder: string;
  beforeAll(() => void (folder = mkdtempSync(join(tmpdir(), 'build-'))));
  afterAll(() => rmSync(folder, { recursive: true }));

  test.for([
    { holds: undefined, says: 'no such file' },
    { holds: '{ "AppSettings": ', says: 'JSON' },
    {
      holds: JSON.stringify({ ...local, AppSettings: { ...local.AppSettings, DEMO_MODE: 'no' } }),
      says: '"DEMO_MODE" must be: flag.',
    },
    {
      holds: JSON.stringify({ ...local, available_locales: ['en', 'tlh'] }),
      says: 'There is no dictionary src/assets/i18n/tlh.json.',
    },
  ])('stops the build: $says', ({ holds, says }) => {
    const file = join(folder, 'school.json');
    if (holds) writeFileSync(file, holds);
    const { status, stderr } = spawnSync('node', ['tools/build.ts', file], { encoding: 'utf8' });
    expect(stderr).toContain(says);
    expect(stderr).not.toMatch(/^ +at /m);
    expect(status).toBe(1);
  });
});

describe('a school whose name looks like markup', () => {
  const name = '</script><img src=x> & "$&" Sons';
  test.override({ settings: { APP_NAME: name, SCHOOL_NAME: name } });

  test('is shown by its name', async ({ page, school }) => {
    // Until the server tells another one.
    school.faults.hold('details.json');
    await openSignedOut(page);
    expect(await page.title()).toBe(name);
    await page.getByRole('heading', { name }).waitFor();
  });
});

test('the page runs no script but the app’s own, and keeps demo accounts to demo builds', async ({
  page,
  expectedFaults,
}) => {
  expectedFaults.push('Content Security Policy');
  await openSignedOut(page);
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
  const ran = await page.evaluate(() => {
    const script = document.createElement('script');
    script.textContent = 'document.title = "stolen"';
    document.body.append(script);
    return document.title;
  });
  expect(ran).toBe(local.AppSettings.APP_NAME);
  expect(await page.content()).not.toContain(local.AppSettings.DEMO_STUDENT);
});

describe('a school whose servers are encrypted', () => {
  const server = 'https://school.example';
  test.override({ settings: { APP_API_URL: `${server}/`, MS_DOMAIN: server } });

  test('lets frames alone go without', async ({ page, expectedFaults }) => {
    expectedFaults.push('Content Security Policy', 'ERR_', 'Access is denied');
    await openSignedOut(page);
    const refused = page.evaluate(
      () =>
        new Promise((resolve) => {
          document.addEventListener('securitypolicyviolation', ({ blockedURI }) =>
            resolve(blockedURI),
          );
          document.body.append(
            Object.assign(document.createElement('iframe'), { src: 'http://bus.example/' }),
            ...['data:image/svg+xml,<svg/>', 'http://photo.example/'].map((src) =>
              Object.assign(new Image(), { src }),
            ),
          );
        }),
    );
    expect(await refused).toBe('http://photo.example/');
  });
});

test('a signed-in user with an address that is none of the app’s comes home', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'teacher', '/markentry');
  await expect.poll(() => address(page)).toBe('/tabs/home');
});
