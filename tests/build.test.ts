/*
 * Checks how a settings file shapes the app, from the build to the page in the browser. The first
 * group runs the build tool as a separate process with broken files and reads its exit status and
 * error output. The other tests open the built app, two groups with settings of their own, and
 * look at names, the content security policy and unknown addresses.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe } from 'vitest';
import local from '../builds/local.json' with { type: 'json' };
import { address, expect, openSignedIn, openSignedOut, test } from './fixtures.ts';

describe('a settings file that is not valid', () => {
  let folder: string;
  beforeAll(() => void (folder = mkdtempSync(join(tmpdir(), 'build-'))));
  afterAll(() => rmSync(folder, { recursive: true }));

  // All cases use the same path, and the first one needs it to be empty. A case that writes a file
  // must therefore come after it.
  test.for([
    { content: undefined, message: 'no such file' },
    { content: '{ "AppSettings": ', message: 'JSON' },
    {
      content: JSON.stringify({ ...local, AppSettings: { ...local.AppSettings, DEMO_MODE: 'no' } }),
      message: '"DEMO_MODE" must be: flag.',
    },
    {
      content: JSON.stringify({ ...local, available_locales: ['en', 'tlh'] }),
      message: 'There is no dictionary src/assets/i18n/tlh.json.',
    },
  ])('stops the build: $message', ({ content, message }) => {
    const file = join(folder, 'school.json');
    if (content) writeFileSync(file, content);
    const { status, stderr } = spawnSync('node', ['tools/build.ts', file], { encoding: 'utf8' });
    expect(stderr).toContain(message);
    // A stack trace has lines that begin with spaces and "at". Node also exits with status 1 after
    // an uncaught error, so this check tells a clear message from a crash.
    expect(stderr).not.toMatch(/^ +at /m);
    expect(status).toBe(1);
  });
});

describe('a school with HTML in its name', () => {
  // Each part breaks a different careless way to insert the name: the closing tag would end a
  // script, the image would become an element, and "$&" would be replaced in a replacement string.
  const name = '</script><img src=x> & "$&" Sons';
  test.override({ settings: { APP_NAME: name, SCHOOL_NAME: name } });

  test('shows the name as text', async ({ page, school }) => {
    // The server's reply would replace the name.
    school.faults.hold('details.json');
    await openSignedOut(page);
    expect(await page.title()).toBe(name);
    await page.getByRole('heading', { name }).waitFor();
  });
});

test('runs only the app’s own scripts, and has demo accounts only in demo builds', async ({
  page,
  expectedFaults,
}) => {
  expectedFaults.push('Content Security Policy');
  await openSignedOut(page);
  await page.getByRole('button', { name: 'SIGN IN' }).waitFor();
  // An inline script runs at the moment it is appended, if the policy allows it. The title read
  // right afterwards therefore shows whether it ran.
  const ran = await page.evaluate(() => {
    const script = document.createElement('script');
    script.textContent = 'document.title = "stolen"';
    document.body.append(script);
    return document.title;
  });
  expect(ran).toBe(local.AppSettings.APP_NAME);
  expect(await page.content()).not.toContain(local.AppSettings.DEMO_STUDENT);
});

describe('a school whose servers use HTTPS', () => {
  const server = 'https://school.example';
  test.override({ settings: { APP_API_URL: `${server}/`, MS_DOMAIN: server } });

  test('allows HTTP addresses only in frames', async ({ page, expectedFaults }) => {
    expectedFaults.push('Content Security Policy', 'ERR_', 'Access is denied');
    await openSignedOut(page);
    await page.locator('page-tutorial').waitFor();
    const refused = page.evaluate(
      () =>
        new Promise((resolve) => {
          // The listener comes before the elements, and the promise keeps the first address that
          // is refused. The frame and the data image are added before the photo, so the photo's
          // address as the result shows that neither of them was refused earlier.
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

test('opens home if a signed-in user opens an unknown address', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher', '/markentry');
  // The redirect happens after the page has opened, so the address is polled.
  await expect.poll(() => address(page)).toBe('/tabs/home');
});
