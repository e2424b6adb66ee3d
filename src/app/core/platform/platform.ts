import { Capacitor } from '@capacitor/core';

/** The app runs as an installed app, not as a page in a browser. */
export const isPhone = (): boolean => Capacitor.isNativePlatform();
export const isAndroid = (): boolean => Capacitor.getPlatform() === 'android';
export const isIos = (): boolean => Capacitor.getPlatform() === 'ios';
