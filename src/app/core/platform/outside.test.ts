/*
 * Checks which address reaches the browser or the phone's plug-in, and what the returned promise
 * says about it. In the tests without a bridge, `window.open` is replaced and its calls are
 * inspected. With `installBridge`, the code takes the phone's path, and the recorded plug-in calls
 * or the prepared answers count.
 */
import { TestBed } from '@angular/core/testing';
import { installBridge, withDefaults } from '../../../testing/phone';
import { Texts } from '../texts/texts.service';
import { Outside } from './outside';

let outside: Outside;
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [{ provide: Texts, useValue: {} }] });
  outside = TestBed.inject(Outside);
});

it.each([
  ['www.school.example', 'http://www.school.example/'],
  ['HTTPS://school.example/a b', 'https://school.example/a%20b'],
  ['school.example:8080/news', 'http://school.example:8080/news'],
  ['/local/about', `${location.origin}/local/about`],
])('opens %s as %s', async (written, opened) => {
  // Starts with an opener, so that the check for null proves that `launch` has cleared it.
  const tab = { opener: window };
  const open = vi.spyOn(window, 'open').mockReturnValue(tab as unknown as Window);
  expect(await outside.openInBrowser(written)).toBe(true);
  // Not taken for a second tap on the same address, because `openInApp` puts "above " before the
  // address that `leave` compares.
  await outside.openInApp(written);
  expect(tab.opener).toBeNull();
  expect(open.mock.calls.map(([address]) => address)).toEqual([opened, opened]);
});

it.each(['javascript:alert(1)', 'file:///etc/passwd', 'data:text/html,x', ''])(
  'does not open "%s"',
  async (address) => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    const log = vi.spyOn(console, 'warn').mockReturnValue();
    await outside.openInBrowser(address);
    await outside.openInApp(address);
    // One warning for each method: `webAddress` throws inside `leave`, which logs the error before
    // any tab opens.
    expect([open.mock.calls.length, log.mock.calls.length]).toEqual([0, 2]);
  },
);

it('returns false if nothing opens', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(window, 'open').mockReturnValue(null);
  expect(await outside.openInBrowser('https://school.example')).toBe(false);
  const answers = withDefaults({ 'AppLauncher.openUrl': { completed: false } });
  installBridge({ platform: 'ios', answers });
  // The same address again: if the first failure had not ended the opening, `leave` would return
  // true at once.
  expect(await outside.openInBrowser('https://school.example')).toBe(false);
});

it('opens the dialer and the e-mail app', async () => {
  const phone = installBridge({ platform: 'android', answers: withDefaults({}) });
  await outside.call('+44 20 7946 0000');
  await outside.mail('head&office@school.example');
  expect(phone.calls.map(({ options }) => options)).toEqual([
    { url: 'tel:+442079460000' },
    { url: 'mailto:head%26office@school.example' },
  ]);
});
