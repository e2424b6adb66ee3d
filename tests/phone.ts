import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  installBridge,
  withDefaults,
  type Phone,
  type PhoneAnswers,
  type PhoneCall,
} from '../src/testing/phone.ts';

/** Makes the page run like an installed app. Call it before the page opens. */
export async function installOnPhone(
  page: Page,
  platform: 'android' | 'ios',
  answers: PhoneAnswers = {},
) {
  await page.addInitScript(installBridge, { platform, answers: withDefaults(answers) });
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
    emit: (event: string, data: object = {}) =>
      expect
        .poll(() =>
          page.evaluate(
            ({ event, data }) => (window as unknown as { phone: Phone }).phone.emit(event, data),
            { event, data },
          ),
        )
        .toBe(true),
  };
}
