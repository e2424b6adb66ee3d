import { cpSync, globSync } from 'node:fs';
import type { BuildSettings } from '../../src/app/core/settings/build-settings.ts';
import { placeFirebaseFile } from './firebase.ts';
import { insertCode, replace, rewrite } from './rewrite.ts';
import { find, put, rewriteXml } from './xml.ts';

const APP = 'android/app';
const MAIN = `${APP}/src/main`;

/** Capacitor's own client ends the full screen of a video immediately. */
const FULL_SCREEN = `\
        if (bridge == null) return;
        bridge.getWebView().setWebChromeClient(new com.getcapacitor.BridgeWebChromeClient(bridge) {
            private android.view.View video;

            @Override
            public void onShowCustomView(android.view.View view, CustomViewCallback callback) {
                video = view;
                addContentView(view, new android.view.ViewGroup.LayoutParams(-1, -1));
            }

            @Override
            public void onHideCustomView() {
                ((android.view.ViewGroup) video.getParent()).removeView(video);
            }
        });
`;

/** Sets in the generated project what the app, its plug-ins and the build's settings ask for. */
export function completeAndroid({ AppSettings }: BuildSettings): void {
  const { APP_NAME, COLOUR_STATUS_BAR, PACKAGE_NAME } = AppSettings;

  rewriteXml(`${MAIN}/AndroidManifest.xml`, (manifest) => {
    const application = find(manifest, 'application');
    // To save downloads among the user's documents, Android 10 and older need this and the two permissions.
    application.setAttribute('android:requestLegacyExternalStorage', 'true');
    for (const name of ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'])
      put(manifest, 'uses-permission', {
        'android:name': `android.permission.${name}`,
        'android:maxSdkVersion': '29',
      });
    // For the live camera at the gate. Devices without a camera can install the app, too.
    put(manifest, 'uses-permission', { 'android:name': 'android.permission.CAMERA' });
    put(manifest, 'uses-feature', {
      'android:name': 'android.hardware.camera',
      'android:required': 'false',
    });
    put(application, 'meta-data', {
      'android:name': 'com.google.firebase.messaging.default_notification_icon',
      'android:resource': '@drawable/ic_notification',
    });
  });
  cpSync('tools/native/ic_notification.xml', `${MAIN}/res/drawable/ic_notification.xml`);

  // The folder of this file depends on the app's id.
  const [activity] = globSync(`${MAIN}/java/**/MainActivity.java`);
  rewrite(activity, (text) => insertCode(text, /(?<=EdgeToEdge\.enable\(this\);\n)/, FULL_SCREEN));

  // Web views older than version 140 begin below the clock, so the window's own colour is behind it.
  rewriteXml(`${MAIN}/res/values/styles.xml`, (resources) => {
    const theme = find(resources, 'style', 'AppTheme.NoActionBar');
    put(theme, 'item', { name: 'android:windowBackground' }).textContent = COLOUR_STATUS_BAR;
  });

  // Capacitor sets the app's name and id only when it generates the project.
  rewriteXml(`${MAIN}/res/values/strings.xml`, (resources) => {
    for (const name of ['app_name', 'title_activity_main'])
      find(resources, 'string', name).textContent = APP_NAME.replace(/['"\\@?]/g, '\\$&');
    for (const name of ['package_name', 'custom_url_scheme'])
      find(resources, 'string', name).textContent = PACKAGE_NAME;
  });
  rewrite(`${APP}/build.gradle`, (text) =>
    replace(text, /applicationId ".*"/, `applicationId "${PACKAGE_NAME}"`),
  );
  // The plug-in uses the old name of this setting, which the project's version of Gradle may refuse.
  rewrite('node_modules/@aparajita/capacitor-secure-storage/android/build.gradle', (text) =>
    text.replace('compileSdkVersion =', 'compileSdk ='),
  );
  placeFirebaseFile('android', APP, PACKAGE_NAME);
}
