import { expect, openSignedIn, openSignedOut, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

test.for(['android', 'ios'] as const)(
  'the installed app on %s registers for pushes and notices a lost connection',
  async (platform, { page, school }) => {
    const phone = await installOnPhone(page, platform, {
      // Some iPhones have no push token yet when the app starts.
      ...(platform === 'ios' && { 'FirebaseMessaging.getToken': { error: 'No APNS token' } }),
    });
    await openSignedIn(page, school, 'guardian');
    // The app reads the account from the phone's keystore.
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
  ['a button that is always visible', 'student', '/pay-all-fees', 'PAY FEES'],
  ['the text field of a chat, which hides the tab bar', 'teacher', '/tabs/messages', 'Send'],
])('the phone’s navigation bar doesn’t cover %s', async ([, who, path, name], { page, school }) => {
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

test('opens the App Store for an update on iOS', async ({ page }) => {
  const phone = await installOnPhone(page, 'ios', {
    'AppUpdate.getAppUpdateInfo': { updateAvailability: 2, availableVersionName: '5.0.0' },
  });
  await openSignedOut(page);
  await page.getByText('A new version 5.0.0 of the app is available on App Store').waitFor();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://store.example/school' }]);
  // Without a country, Apple searches the US store, which may not have the app.
  expect(await phone.calls('AppUpdate.getAppUpdateInfo')).toEqual([{ country: 'GB' }]);
  expect(await phone.calls('CapacitorHttp.get')).toMatchObject([{ params: { country: 'GB' } }]);
});

test('a forced update on Android can be tried again after the user has closed the store’s dialog', async ({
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
    // For each try, the app must request the update's details again.
    expect(await phone.calls('AppUpdate.getAppUpdateInfo')).toHaveLength(1 + tries);
  }
});

test('uses the text size of an Android phone, and shows large texts completely', async ({
  page,
  school,
}) => {
  const phone = await installOnPhone(page, 'android', { 'TextZoom.getPreferred': { value: 2 } });
  await openSignedIn(page, school, 'teacher', '/notificationSetting');
  await expect.poll(() => phone.calls('TextZoom.set')).toEqual([{ value: 1 }]);
  const title = await page.getByText('Notification Settings', { exact: true }).boundingBox();
  expect(title!.height, 'on two lines, not cut').toBeGreaterThan(50);
});
