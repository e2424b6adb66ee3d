import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  layBridge,
  withDefaults,
  type Phone,
  type PhoneAnswers,
  type PhoneCall,
  type PhoneEvent,
} from '../src/testing/phone.ts';

/**
 * Makes the page believe that it runs as an installed app; call it before the page is opened. A tap that
 * has started the app comes again when the page is reloaded, as on Android.
 */
export async function installOnPhone(
  page: Page,
  platform: 'android' | 'ios',
  answers: PhoneAnswers = {},
  startedBy?: PhoneEvent,
) {
  await page.addInitScript(layBridge, { platform, answers: withDefaults(answers), startedBy });
  const emit = (event: string, data: object = {}) =>
    expect
      .poll(() =>
        page.evaluate(
          ({ event, data }) => (window as unknown as { phone: Phone }).phone.emit(event, data),
          { event, data },
        ),
      )
      .toBe(true);
  return {
    /** `calls('AppLauncher.openUrl')` are the addresses that the app left to. */
    calls: (name: PhoneCall) =>
      page.evaluate(
        (name) =>
          (window as unknown as { phone: Phone }).phone.calls
            .filter((call) => call.name === name)
            .map((call) => call.options),
        name,
      ),
    /**
     * Something happens on the phone, as soon as the app listens:
     * `emit('Network.networkStatusChange', { connected: false })`.
     */
    emit,
    /** A push from the school arrives while the app is open. */
    receivePush: (data: object) =>
      emit('FirebaseMessaging.notificationReceived', {
        notification: { title: 'T', body: 'B', data },
      }),
    /** The user taps a push. The app follows it five seconds later. */
    tapPush: (data: object | string) =>
      emit('FirebaseMessaging.notificationActionPerformed', {
        notification: { id: crypto.randomUUID(), data },
      }),
  };
}
