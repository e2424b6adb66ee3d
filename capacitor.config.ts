import type { CapacitorConfig } from '@capacitor/cli';
import { readFileSync } from 'node:fs';
import type { BuildSettings } from './src/app/core/settings/build-settings.ts';

const webDir = 'dist/app/browser';

// The phone's app takes its name and id from the build that it wraps.
const [, json] = /id="build-settings">(.*?)<\/script>/s.exec(
  readFileSync(`${webDir}/index.html`, 'utf8'),
)!;
const { AppSettings } = JSON.parse(json) as BuildSettings;

const config: CapacitorConfig = {
  appId: AppSettings.PACKAGE_NAME,
  appName: AppSettings.APP_NAME,
  webDir,
  // Maps may have no encrypted address. The page's own policy keeps this to frames.
  android: { allowMixedContent: true },
  plugins: {
    // The app hides it when its code runs.
    SplashScreen: { launchAutoHide: false },
    // A push that arrives while the app is open is the app's own business.
    PushNotifications: { presentationOptions: [] },
  },
};
export default config;
