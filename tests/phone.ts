import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  installBridge,
  withDefaults,
  type Phone,
  type PhoneAnswers,
  type PhoneCall,
  type PhoneEvent,
} from '../src/testing/phone.ts';

/**
 * Makes the page run like an installed app. Call it before the page opens. `startedBy` is the tap that has
 * started the app. As on Android, the app gets it again after a reload.
 */
export async function installOnPhone(
  page: Page,
  platform: 'android' | 'ios',
  answers: PhoneAnswers = {},
  startedBy?: PhoneEvent,
) {
  await page.addInitScript(installBridge, { platform, answers: withDefaults(answers), startedBy });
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
    /** Returns the options of all calls to a method: `calls('AppLauncher.openUrl')`. */
    calls: (name: PhoneCall) =>
      page.evaluate(
        (name) =>
          (window as unknown as { phone: Phone }).phone.calls
            .filter((call) => call.name === name)
            .map((call) => call.options),
        name,
      ),
    /**
     * Sends an event of the phone to the app, as soon as the app listens to it:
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
