import { expect, openSignedIn, openSignedOut, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

test.for(['android', 'ios'] as const)(
  'the installed app on %s',
  async (platform, { page, school }) => {
    const phone = await installOnPhone(page, platform, {
      // An iPhone may tell its address for pushes later.
      ...(platform === 'ios' && { 'FirebaseMessaging.getToken': { error: 'No APNS token' } }),
    });
    await openSignedIn(page, school, 'guardian');
    // Who is signed in lies in the phone's keystore.
    await page.waitForURL('**/tabs/home');
    await expect.poll(() => phone.calls('SplashScreen.hide')).toHaveLength(1);

    if (platform === 'ios')
      await phone.emit('FirebaseMessaging.tokenReceived', { token: 'phone-token' });
    const device = () => page.evaluate(() => localStorage.getItem('store.device'));
    const record = { device_id: 'phone-token', device_type: platform };
    await expect.poll(device).toBe(JSON.stringify(record));

    await phone.emit('Network.networkStatusChange', { connected: false });
    await page.getByText('No Internet Connection').waitFor();
    await phone.emit('Network.networkStatusChange', { connected: true });
    await page.waitForURL('**/tabs/home');
  },
);

test.for([
  ['a footer', 'teacher', '/attendance-filter', 'View Reports'],
  ['a round button', 'gate', '/gate-management', 'New record'],
  ['a button that stays in sight', 'student', '/pay-all-fees', 'PAY FEES'],
  ['the field of a chat, where the tabs are hidden', 'teacher', '/tabs/messages', 'Send'],
])('the phone’s own bar lies over nothing: %s', async ([, who, path, name], { page, school }) => {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 48 } });
  await openSignedIn(page, school, who, path);
  if (name === 'Send') await page.locator('page-messages').getByRole('listitem').first().click();
  const control = page.getByRole('button', { name }).last();
  const end = async () => {
    const { y, height } = (await control.boundingBox())!;
    return y + height;
  };
  await control.waitFor();
  await expect.poll(end).toBeLessThanOrEqual(page.viewportSize()!.height - 48);
});

test('an update on iOS is fetched from the store', async ({ page }) => {
  const phone = await installOnPhone(page, 'ios', {
    'AppUpdate.getAppUpdateInfo': { updateAvailability: 2, availableVersionName: '5.0.0' },
  });
  await openSignedOut(page);
  await page.getByText('A new version 5.0.0 of the app is available on App Store').waitFor();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://store.example/school' }]);
  // The app need not be in the store of the US, where Apple would look.
  expect(await phone.calls('AppUpdate.getAppUpdateInfo')).toEqual([{ country: 'GB' }]);
  expect(await phone.calls('CapacitorHttp.get')).toMatchObject([{ params: { country: 'GB' } }]);
});

test('a forced update on Android can be tried again after the store’s sheet was closed', async ({
  page,
}) => {
  const phone = await installOnPhone(page, 'android', {
    'AppUpdate.getAppUpdateInfo': { updateAvailability: 2 },
    'AppUpdate.performImmediateUpdate': { code: 1 },
  });
  await page.addInitScript(() => localStorage.setItem('canckeCounterForUpdateAlert', '3'));
  await openSignedOut(page);
  for (const tries of [1, 2]) {
    await page.getByRole('button', { name: 'Update' }).click();
    await expect.poll(() => phone.calls('AppUpdate.performImmediateUpdate')).toHaveLength(tries);
    // Each try needs the update's details anew.
    expect(await phone.calls('AppUpdate.getAppUpdateInfo')).toHaveLength(1 + tries);
  }
});

test('texts and what holds them grow with the text size of an Android phone', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android', { 'TextZoom.getPreferred': { value: 2 } });
  await openSignedIn(page, school, 'teacher', '/notificationSetting');
  await expect.poll(() => phone.calls('TextZoom.set')).toEqual([{ value: 1 }]);
  const title = await page.getByText('Notification Settings', { exact: true }).boundingBox();
  expect(title!.height, 'on two lines, not cut').toBeGreaterThan(50);
});
