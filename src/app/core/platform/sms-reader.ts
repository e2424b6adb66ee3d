import { registerPlugin } from '@capacitor/core';

/** A plug-in for Android that reads the one SMS with this app's hash. It doesn't exist yet, so its calls fail. */
export const smsReader = registerPlugin<{
  getHash(): Promise<{ hashCode: string }>;
  listen(): Promise<{ body?: string }>;
  stop(): Promise<void>;
}>('SmsReader');
