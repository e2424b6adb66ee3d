import { Service } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { isAndroid } from './platform';

/** Android's reader of the one SMS that carries this app's hash; the Android project brings it. */
interface SmsReader {
  getHash(): Promise<{ hashCode: string }>;
  listen(): Promise<{ body?: string }>;
  stop(): Promise<void>;
}

const reader = registerPlugin<SmsReader>('SmsReader');

/**
 * Reads a one-time code from the SMS that brings it. Where that can't be had, every answer is null
 * and the user types the code, or takes the one that the keyboard offers.
 */
@Service()
export class SmsRetrieverService {
  /** What the server must put into the SMS for the phone to hand it to this app. */
  async getAppHash(): Promise<string | null> {
    if (!isAndroid()) return null;
    return reader.getHash().then(
      (answer) => answer.hashCode,
      () => null,
    );
  }

  async watchOtp(length = 4): Promise<string | null> {
    if (!isAndroid()) return null;
    return reader.listen().then(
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
    await reader.stop().catch((error: unknown) => console.info('SMS reader:', error));
  }
}
