import { registerPlugin } from '@capacitor/core';

/** A plug-in for Android that reads the one SMS with this app's hash. It is part of the Android project. */
export const smsReader = registerPlugin<{
  getHash(): Promise<{ hashCode: string }>;
  listen(): Promise<{ body?: string }>;
  stop(): Promise<void>;
}>('SmsReader');
