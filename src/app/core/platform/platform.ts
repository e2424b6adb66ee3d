import type { CapacitorGlobal } from '@capacitor/core';

/** What an installed app finds in its window; the library around it loads with the first use of the phone. */
const bridge = () => (window as { Capacitor?: CapacitorGlobal }).Capacitor;

/** The app runs as an installed app, not as a page in a browser. */
export const isPhone = (): boolean => !!bridge()?.isNativePlatform();
export const isAndroid = (): boolean => bridge()?.getPlatform() === 'android';
export const isIos = (): boolean => bridge()?.getPlatform() === 'ios';
