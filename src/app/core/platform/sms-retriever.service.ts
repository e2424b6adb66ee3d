import { Service } from '@angular/core';
import { isAndroid } from './platform';

/**
 * Reads a one-time code from an SMS: `const code = await this.sms.watchOtp()`. Works only on Android, with the
 * plug-in `smsReader`. Otherwise, all results are null, and the user types the code or the keyboard offers it.
 */
@Service()
export class SmsRetrieverService {
  /** The server must write this hash into the SMS. Otherwise, Android doesn't pass the SMS to this app. */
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

  /** Finds the first number with exactly `length` digits. */
  extractDigits(message: string, length: number): string | null {
    return new RegExp(`\\b[0-9]{${length}}\\b`).exec(message)?.[0] ?? null;
  }

  async stopWatching(): Promise<void> {
    if (!isAndroid()) return;
    const { smsReader } = await import('./sms-reader');
    await smsReader.stop().catch((error: unknown) => console.info('SMS reader:', error));
  }
}
