import { expect, openSignedIn, test } from './fixtures.ts';
import { installOnPhone } from './phone.ts';

test.for(['android', 'ios'] as const)(
  'the installed app on %s',
  async (platform, { page, school }) => {
    const phone = await installOnPhone(page, platform);
    await openSignedIn(page, school, 'guardian');
    // Who is signed in lies in the phone's keystore.
    await page.waitForURL('**/tabs/home');
    await expect.poll(() => phone.calls('SplashScreen.hide')).toHaveLength(1);
    await expect.poll(() => phone.calls('PushNotifications.register')).toHaveLength(1);

    await phone.emit('PushNotifications.registration', { value: 'phone-token' });
    const device = () => page.evaluate(() => localStorage.getItem('store.device'));
    const device_id = platform === 'ios' ? 'messaging-token' : 'phone-token';
    await expect.poll(device).toBe(JSON.stringify({ device_id, device_type: platform }));

    await phone.emit('Network.networkStatusChange', { connected: false });
    await page.getByText('No Internet Connection').waitFor();
    await phone.emit('Network.networkStatusChange', { connected: true });
    await page.waitForURL('**/tabs/home');
  },
);
