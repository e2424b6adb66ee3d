import type { CapacitorGlobal } from '@capacitor/core';

/** The phone adds this object to the window of an installed app, before the library around it has loaded. */
const bridge = () => (window as { Capacitor?: CapacitorGlobal }).Capacitor;

/** The app runs as an installed app, not as a page in a browser. */
export const isPhone = (): boolean => !!bridge()?.isNativePlatform();
export const isAndroid = (): boolean => bridge()?.getPlatform() === 'android';
export const isIos = (): boolean => bridge()?.getPlatform() === 'ios';
