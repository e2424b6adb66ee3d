import { existsSync, writeFileSync } from 'node:fs';
import { build, parse, type PlistValue } from 'plist';
import xcode from 'xcode';
import type { BuildSettings } from '../../src/app/core/settings/build-settings.ts';
import { placeFirebaseFile } from './firebase.ts';
import { insertCode, rewrite } from './rewrite.ts';

const PROJECT = 'ios/App/App.xcodeproj/project.pbxproj';
const APP = 'ios/App/App';

/** These methods pass Apple's token for pushes on to the plug-in. */
const PUSH_METHODS = `\
    func application(
        _ application: UIApplication,
        didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data
    ) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(
        _ application: UIApplication,
        didFailToRegisterForRemoteNotificationsWithError error: Error
    ) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`;

/** Sets in the generated project what the app, its plug-ins and the build's settings ask for. */
export function completeIos({ AppSettings, available_locales }: BuildSettings): void {
  const { APP_NAME, PACKAGE_NAME } = AppSettings;

  setKeys('Info.plist', {
    CFBundleDisplayName: APP_NAME,
    // Without it, the iPhone's own camera and file chooser are always in English.
    CFBundleLocalizations: available_locales,
    NSCameraUsageDescription: 'For photos that you attach, and to scan cards and barcodes.',
    NSMicrophoneUsageDescription: 'For the sound of videos that you attach.',
    NSPhotoLibraryUsageDescription: 'For photos that you attach.',
    NSPhotoLibraryAddUsageDescription: 'To keep photos that you take.',
    // The map of a bus may have an HTTP address. The page's Content-Security-Policy allows these only in frames.
    NSAppTransportSecurity: { NSAllowsArbitraryLoadsInWebContent: true },
    // Downloads appear in the phone's app "Files".
    UIFileSharingEnabled: true,
    LSSupportsOpeningDocumentsInPlace: true,
  });
  setKeys('PrivacyInfo.xcprivacy', {
    NSPrivacyAccessedAPITypes: [
      {
        NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryFileTimestamp',
        // Apple's code for "files within the app's own folders".
        NSPrivacyAccessedAPITypeReasons: ['C617.1'],
      },
    ],
  });
  // Xcode replaces the value when it signs the app for the store.
  setKeys('App.entitlements', { 'aps-environment': 'development' });

  rewrite(`${APP}/AppDelegate.swift`, (text) =>
    insertCode(text, /(?<=class AppDelegate\b.*\{\n)/, PUSH_METHODS),
  );

  placeFirebaseFile('ios', APP, PACKAGE_NAME);
  rewrite(PROJECT, () => {
    const project = xcode.project(PROJECT).parseSync();
    const { uuid: target, firstTarget } = project.getFirstTarget();
    const group = project.findPBXGroupKey({ path: 'App' });
    if (!group) throw new Error('there is no group "App".');
    for (const file of ['PrivacyInfo.xcprivacy', 'GoogleService-Info.plist']) {
      if (!existsSync(`${APP}/${file}`)) project.removeResourceFile(file, { target }, group);
      else if (!project.hasFile(file))
        project.addResourceFile(file, { target, lastKnownFileType: 'text.xml' }, group);
    }
    const set = (name: string, value: string) =>
      project.updateBuildProperty(name, value, undefined, firstTarget.name);
    set('CODE_SIGN_ENTITLEMENTS', 'App/App.entitlements');
    set('PRODUCT_BUNDLE_IDENTIFIER', PACKAGE_NAME);
    // For a new file, the package writes missing values as "undefined".
    return project.writeSync().replace(/ \w+ = undefined;/g, '');
  });
}

/** Sets keys of a property list and keeps its other keys. Makes the file if there is none. */
function setKeys(file: string, keys: Record<string, PlistValue>): void {
  const path = `${APP}/${file}`;
  if (!existsSync(path)) writeFileSync(path, build({}));
  rewrite(path, (text) => build({ ...(parse(text) as typeof keys), ...keys }));
}
