import { registerPlugin } from '@capacitor/core';

/** Android's reader of the one SMS that carries this app's hash; the Android project brings it. */
export const smsReader = registerPlugin<{
  getHash(): Promise<{ hashCode: string }>;
  listen(): Promise<{ body?: string }>;
  stop(): Promise<void>;
}>('SmsReader');
