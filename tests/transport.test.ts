/*
 * Drives the transport pages in a real browser, from the list of routes to the map of a bus in a
 * frame. The tests sign in with different roles, open or refresh a map, and send pushes through a
 * simulated phone. They then compare the number on the bus, the recorded requests and the
 * scheduled notifications. Held or failed replies from the school's server make the order of
 * events certain.
 */
import type { Page } from 'playwright-core';
import { address, expect, openSignedIn, test as base } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

const test = base.extend('expectedFaults', () => [
  // In these tests, the map and the app come from the same server.
  'can escape its sandboxing',
  'Unsafe attempt to initiate navigation',
]);

const map = (page: Page) => page.frameLocator('web-frame iframe');
/** The number on the bus that moves on the map. */
const bus = (page: Page) => map(page).locator('#bus text');

/**
 * The fields in `data` come last, so they replace the defaults. There is no default `route_id`: a
 * test that depends on the route must name it.
 */
const push = (data: object) => ({
  target: 'transport',
  vehicle_id: '44',
  stop_id: '404',
  direction: 'pickup',
  ...data,
});

test('the guardian sees the bus of the chosen child', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian');
  const open = async (routes: number) => {
    await page.getByRole('link', { name: 'Transport' }).click();
    const cards = page.locator('page-transport ion-card');
    await cards.filter({ hasText: '07:25 AM' }).click();
    await page.getByText('Last updated:').waitFor();
    // The list stays in the document below the track page, so its cards can still be counted here.
    // The guardian's first child has two routes, the second has one.
    await expect.poll(() => cards.count()).toBe(routes);
    return bus(page).textContent();
  };
  const first = await open(2);
  for (const opened of ['page-track', 'page-transport'])
    await page.locator(opened).getByRole('button', { name: 'Back' }).click();
  await page.locator('page-home').getByRole('button', { name: 'Menu' }).click();
  await page.getByText('+2').click();
  await page.getByRole('button', { name: 'SWAP PROFILE' }).click();
  expect(await open(1)).not.toBe(first);
});

test('a push about the shown bus updates the map, and others show a notification', async ({
  page,
  school,
  requests,
}) => {
  // The digit in the pattern leaves out requests for the list itself. `searchParams` decodes the
  // value, so "to & fro" arrives whole only if the app has encoded the "&".
  const tracked = () =>
    requests
      .filter(({ url }) => /transports\/\d/.test(url))
      .map(({ url }) => new URL(url).searchParams.get('direction'));
  const phone = await installOnPhone(page, 'android');
  const receive = (data: object) => phone.receivePush(push(data));
  await page.clock.install();
  await openSignedIn(page, school, 'gate');
  await phone.tapPush(push({ route_id: '4' }));
  await page.clock.runFor(5000);
  await expect.poll(() => bus(page).textContent()).toBe('4');

  await receive({ route_id: '7' });
  await expect.poll(() => phone.calls('LocalNotifications.schedule')).toHaveLength(1);
  // The hold must exist before the push that causes the request. Waiting for `arrived` ensures
  // that this request is the held one, and not that of the next push. The map for "home" is then
  // visible before the older request fails, so the late error must not replace it.
  const lateReply = school.faults.hold('transports/0', { status: 500 });
  await receive({ route_id: '4', direction: 'to & fro' });
  await lateReply.arrived;
  await receive({ direction: 'home' });
  await bus(page).waitFor();
  lateReply.release();
  expect(tracked()).toEqual(['pickup', 'to & fro', 'home']);

  // Navigation inside the frame must not affect the app's back button.
  await map(page)
    .locator('#bus')
    .evaluate(() => void (location.hash = 'stops'));
  const back = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  for (const below of ['/transport', '/tabs/home']) {
    await back();
    await expect.poll(() => address(page)).toBe(below);
  }
  // Route 4 updated the map before, but now the map is closed. The same push therefore adds a
  // second notification, and the requests stay at three.
  await receive({ route_id: '4' });
  await expect.poll(() => phone.calls('LocalNotifications.schedule')).toHaveLength(2);
  expect(tracked()).toHaveLength(3);
});

test('without a network, the page offers a retry instead of an empty list', async ({
  page,
  school,
}) => {
  // The list and the track page each have to recover from a failure of their own, so the test
  // presses "Try again" once on each.
  for (const path of ['api/transports', 'api/transports/']) school.faults.add({ path, status: 0 });
  await openSignedIn(page, school, 'student', '/transport');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Pickup', { exact: true }).click();
  await page.locator('page-track').getByRole('button', { name: 'Try again' }).click();
  await bus(page).waitFor();
});

test('only the user reloads a map that updates itself, and a push shows a notification', async ({
  page,
  school,
  requests,
}) => {
  const asked = (path: string) => requests.filter(({ url }) => url.includes(path)).length;
  const phone = await installOnPhone(page, 'android');
  await openSignedIn(page, school, 'teacher', '/transport');
  // Without this hold, the map could load before the test sees the spinner.
  const slowMap = school.faults.hold('/buses/2');
  await page.getByText('R-2').click();
  await page.locator('web-frame ion-spinner').waitFor();
  slowMap.release();
  // The page in the frame must not be able to replace the app.
  await bus(page).evaluate(() => {
    try {
      top!.location.href = '/local/assets/buses/1';
    } catch {
      // The browser blocks it.
    }
  });
  await phone.receivePush(push({ route_id: '2' }));
  await expect.poll(() => phone.calls('LocalNotifications.schedule')).toHaveLength(1);
  await page.getByRole('button', { name: 'Refresh' }).click();
  // The poll waits for the user's reload. The exact count after it would be 3 if the push had also
  // reloaded the map.
  await expect.poll(() => asked('/buses/2')).toBeGreaterThan(1);
  await bus(page).waitFor();
  expect(asked('/buses/2')).toBe(2);
  expect(asked('api/transports/')).toBe(0);
});

test('the track page without a vehicle opens the list of routes', async ({ page, school }) => {
  await openSignedIn(page, school, 'admin', '/track');
  await page.getByText("Couldn't find any transport").waitFor();
  // Going back leads to the home page, and not to the empty track page again.
  await page.locator('page-transport').getByRole('button', { name: 'Back' }).click();
  await expect.poll(() => address(page)).toBe('/tabs/home');
});
