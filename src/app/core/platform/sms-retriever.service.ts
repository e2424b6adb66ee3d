import { Service } from '@angular/core';
import { isAndroid } from './platform';

/**
 * Reads a one-time code from the SMS that brings it. Where that can't be had, every answer is null
 * and the user types the code, or takes the one that the keyboard offers.
 */
@Service()
export class SmsRetrieverService {
  /** What the server must put into the SMS for the phone to hand it to this app. */
  async getAppHash(): Promise<string | null> {
    if (!isAndroid()) return null;
    const { smsReader } = await import('./sms-reader');
    return smsReader.getHash().then(
      (answer) => answer.hashCode,
      () => null,
    );
  }

  async watchOtp(length = 4): Promise<string | null> {
    if (!isAndroid()) return null;
    const { smsReader } = await import('./sms-reader');
    return smsReader.listen().then(
      ({ body }) => (body ? this.extractDigits(body, length) : null),
      () => null,
    );
  }

  /** The first run of exactly that many digits that stands as a word of its own. */
  extractDigits(message: string, length: number): string | null {
    return new RegExp(`\\b[0-9]{${length}}\\b`).exec(message)?.[0] ?? null;
  }

  async stopWatching(): Promise<void> {
    if (!isAndroid()) return;
    const { smsReader } = await import('./sms-reader');
    await smsReader.stop().catch((error: unknown) => console.info('SMS reader:', error));
  }
}
