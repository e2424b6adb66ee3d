import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import {
  installBridge,
  withDefaults,
  type Phone,
  type PhoneAnswers,
  type PhoneCall,
} from '../src/testing/phone.ts';

/** Makes the page believe that it runs as an installed app; call it before the page is opened. */
export async function installOnPhone(
  page: Page,
  platform: 'android' | 'ios',
  answers: PhoneAnswers = {},
) {
  await page.addInitScript(installBridge, { platform, answers: withDefaults(answers) });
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
