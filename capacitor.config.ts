import type { CapacitorConfig } from '@capacitor/cli';
import { readFileSync } from 'node:fs';
import type { BuildSettings } from './src/app/core/settings/build-settings.ts';

const webDir = 'dist/app/browser';

// The phone's app gets its name and id from the settings of the last build.
const [, json] = /id="build-settings">(.*?)<\/script>/s.exec(
  readFileSync(`${webDir}/index.html`, 'utf8'),
)!;
export const settings = JSON.parse(json) as BuildSettings;
const { PACKAGE_NAME, APP_NAME } = settings.AppSettings;

const config: CapacitorConfig = {
  appId: PACKAGE_NAME,
  appName: APP_NAME,
  webDir,
  // Bus maps may have HTTP addresses. The page's Content-Security-Policy allows them only in frames.
  android: { allowMixedContent: true },
  server: { cleartext: true },
  plugins: {
    // The app hides the splash screen when its code runs.
    SplashScreen: { launchAutoHide: false },
    // While the app is open, the app itself shows pushes, not the iPhone.
    FirebaseMessaging: { presentationOptions: [] },
    // The page reaches below the clock from the start. Otherwise, it would jump when Android notices this.
    SystemBars: { initialViewportFitValueHint: 'cover' },
    LocalNotifications: { smallIcon: 'ic_notification' },
  },
  experimental: {
    ios: {
      // Swift identifies a package by the name of its folder. The symlink gives this package a unique name.
      spm: { packageOptions: { '@capacitor-firebase/messaging': { symlink: true } } },
    },
  },
};
export default config;
