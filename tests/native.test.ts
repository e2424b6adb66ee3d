/*
 * Creates the Android and iOS projects in a temporary copy of the repository and checks what a
 * sync writes into them. The setup builds one school and adds both platforms, which takes long, so
 * all tests share that copy. They therefore depend on its state: a test that builds another school
 * or damages a file has to end with "riverside" built and the files restored.
 */
import { spawnSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  globSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import local from '../builds/local.json' with { type: 'json' };

/**
 * Relative to the root of the copy. The first folder is also the platform's name, which the last
 * test takes from the path.
 */
const MANIFEST = 'android/app/src/main/AndroidManifest.xml';
const STYLES = 'android/app/src/main/res/values/styles.xml';
const ACTIVITY = 'android/app/src/main/java/org/riverside/MainActivity.java';
const DELEGATE = 'ios/App/App/AppDelegate.swift';
const XCODE_PROJECT = 'ios/App/App.xcodeproj/project.pbxproj';

/** A copy of this repository, so that the native projects never appear in the repository itself. */
let root: string;
const inRoot = (path: string) => join(root, path);
const read = (path: string) => readFileSync(inRoot(path), 'utf8');
const write = (path: string, text: string) => writeFileSync(inRoot(path), text);

function run(command: string, ...args: string[]) {
  // The copy's "bin" comes first, so its "ng" replaces the real one. Other commands, such as
  // "cap", have to be found in the inherited PATH.
  const PATH = `${inRoot('bin')}:${process.env['PATH']}`;
  const env = { ...process.env, PATH, CAP_TELEMETRY_DISABLED: '1' };
  const { status, stdout, stderr } = spawnSync(command, args, { cwd: root, env, encoding: 'utf8' });
  return { succeeds: status === 0, output: stdout + stderr };
}

function build(school: string): void {
  // The output serves as the message of the assertion, so a failed build explains itself.
  const { succeeds, output } = run('node', 'tools/build.ts', school);
  expect(succeeds, output).toBe(true);
}

/** Writes the settings of a school, and its Firebase files if they are for an app. */
function addSchool(path: string, id: string, colour: string, firebaseId?: string): void {
  // Everything except the id and the colour comes from the local settings, so a test can tell
  // schools apart by these two.
  const AppSettings = { ...local.AppSettings, PACKAGE_NAME: id, COLOUR_STATUS_BAR: colour };
  write(`${path}.json`, JSON.stringify({ ...local, AppSettings }));
  // A school without these files is a valid case: the sync then succeeds and reports that they are
  // missing.
  if (!firebaseId) return;
  write(`${path}.google-services.json`, `{ "package_name": "${firebaseId}" }`);
  write(`${path}.GoogleService-Info.plist`, `<string>${firebaseId}</string>`);
}

beforeAll(() => {
  root = mkdtempSync(join(tmpdir(), 'native-'));
  // The paths are relative to the working directory, so the tests have to be started in the
  // repository's root.
  for (const path of ['capacitor.config.ts', 'package.json', 'src', 'tools'])
    cpSync(path, inRoot(path), { recursive: true });
  for (const folder of ['bin', 'builds', 'node_modules', 'elsewhere']) mkdirSync(inRoot(folder));
  // Capacitor changes files of the plug-ins.
  for (const name of readdirSync('node_modules'))
    if (/^@(cap|aparajita)/.test(name))
      cpSync(`node_modules/${name}`, inRoot(`node_modules/${name}`), { recursive: true });
    else symlinkSync(resolve('node_modules', name), inRoot(`node_modules/${name}`));
  // The native projects don't depend on the app's code, and compiling it takes long.
  writeFileSync(
    inRoot('bin/ng'),
    `#!/bin/sh
    mkdir -p dist/app/browser && cp src/index.html dist/app/browser && echo > dist/app/browser/main-1.js`,
    { mode: 0o755 },
  );

  // Three cases: files that fit the app, no files and settings outside "builds", and files that
  // belong to another app than the settings.
  addSchool('builds/riverside', 'org.riverside', '#111111', 'org.riverside');
  addSchool('elsewhere/hilltop', 'org.hilltop', '#222222');
  addSchool('builds/mixed', 'org.mixed', '#333333', 'org.riverside');
  build('riverside');
  for (const platform of ['android', 'ios']) {
    const { succeeds, output } = run('cap', 'add', platform);
    expect(succeeds, output).toBe(true);
  }
}, 60_000);
afterAll(() => rmSync(root, { recursive: true }));

test('the projects bring what the plug-ins ask for', () => {
  // Searches the plug-ins in the repository's own node_modules and returns all matches as one
  // list. A file without a match adds nothing.
  const find = (files: string, pattern: RegExp) =>
    globSync(`node_modules/{@cap*,@aparajita}/*/${files}`).flatMap(
      (file) => readFileSync(file, 'utf8').match(pattern) ?? [],
    );
  // The first pattern keeps what follows "Manifest.", so "Manifest.permission.CAMERA" gives
  // "permission.CAMERA". That is also part of "android.permission.CAMERA", the form in a manifest,
  // so a plain search in the text finds it.
  const wanted = [
    ...find('android/src/main/**/*.{java,kt}', /(?<=Manifest\.)permission\.\w+/g),
    ...find('README.md', /(?<=`)(NS|UI|LS)[A-Z]\w+(?=`)|NSPrivacyAccessedAPICategory\w+/g),
    ...find('README.md', /capacitorDid\w+RemoteNotifications/g),
  ];
  // Permissions in a plug-in's own manifest count as present, because the Android build merges
  // them into the app's.
  const present = [
    ...find('android/src/main/AndroidManifest.xml', /<uses-permission.*/g),
    ...[MANIFEST, 'ios/App/App/Info.plist', 'ios/App/App/PrivacyInfo.xcprivacy', DELEGATE].map(
      read,
    ),
  ].join();
  // The app neither asks where a photo was taken nor which other apps there are.
  const unused = ['permission.ACCESS_MEDIA_LOCATION', 'LSApplicationQueriesSchemes'];
  // Compares in both directions: a new demand that nothing meets fails, and so does an exception
  // that is no longer needed.
  expect(new Set(wanted.filter((one) => !present.includes(one)))).toEqual(new Set(unused));
});

test('Android may load bus maps that have an HTTP address', () => {
  // Android reads the file only if the manifest refers to it, so both halves are checked.
  expect(read(MANIFEST)).toContain('networkSecurityConfig="@xml/network_security_config"');
  expect(read('android/app/src/main/res/xml/network_security_config.xml')).toContain(
    'cleartextTrafficPermitted="true"',
  );
});

test('a second sync changes no file', () => {
  for (const platform of ['android', 'ios'])
    cpSync(inRoot(platform), inRoot(`before/${platform}`), { recursive: true });
  expect(run('cap', 'sync').succeeds).toBe(true);
  // diff prints a line for each file that differs or exists on one side, so empty output means
  // equal folders, and a failure names the files.
  for (const platform of ['android', 'ios'])
    expect(run('diff', '-rq', `before/${platform}`, platform).output).toBe('');
});

test('a sync replaces the code that an earlier version has inserted', () => {
  const insertions = [
    { path: ACTIVITY, part: 'addContentView' },
    { path: DELEGATE, part: 'object: deviceToken' },
  ];
  const current = insertions.map(({ path }) => read(path));
  // Alters a piece inside the inserted code. If the sync left it or inserted a second copy beside
  // it, the file would differ from its earlier text.
  for (const { path, part } of insertions) write(path, read(path).replace(part, 'other code'));
  expect(run('cap', 'sync').succeeds).toBe(true);
  expect(insertions.map(({ path }) => read(path))).toEqual(current);
});

test('the projects follow the last build and keep no Firebase files of another school', () => {
  // The order matters. The copy starts with the files of "riverside", so "hilltop" shows that they
  // are removed. "riverside" then shows that they return, and leaves the state that later tests
  // expect.
  const schools = [
    { settings: 'elsewhere/hilltop.json', id: 'org.hilltop', colour: '#222222', hasPushes: false },
    { settings: 'riverside', id: 'org.riverside', colour: '#111111', hasPushes: true },
  ];
  for (const { settings, id, colour, hasPushes } of schools) {
    build(settings);
    const { succeeds, output } = run('cap', 'sync');
    expect(succeeds, output).toBe(true);
    expect(read('android/app/build.gradle')).toContain(`applicationId "${id}"`);
    expect(read(STYLES)).toContain(`>${colour}<`);
    expect(read(XCODE_PROJECT)).toContain(`PRODUCT_BUNDLE_IDENTIFIER = ${id};`);
    expect(read(XCODE_PROJECT).includes('GoogleService-Info.plist in Resources')).toBe(hasPushes);
    for (const path of [
      'android/app/google-services.json',
      'ios/App/App/GoogleService-Info.plist',
    ]) {
      // False if the file is missing and also if it has another id. Checking for existence first
      // keeps read from throwing.
      expect(existsSync(inRoot(path)) && read(path).includes(id)).toBe(hasPushes);
      expect(output.includes(`There is no ${basename(path)}`)).toBe(!hasPushes);
    }
  }
});

test('the Firebase files of another app stop the sync', () => {
  build('mixed');
  // One platform at a time, since a sync of both could stop at the first and leave the second
  // untested.
  for (const platform of ['android', 'ios']) {
    const { succeeds, output } = run('cap', 'sync', platform);
    expect(output).toContain('belongs to another app than org.mixed');
    expect(succeeds).toBe(false);
  }
  // The refused settings would otherwise stay the last build, and the syncs of later tests would
  // use them.
  build('riverside');
});

test.for([
  { path: MANIFEST, part: /application/g, says: 'there is no <application>' },
  { path: STYLES, part: /AppTheme/g, says: 'there is no <style name="AppTheme.NoActionBar">' },
  { path: 'android/app/build.gradle', part: /applicationId/, says: 'nothing matches' },
  { path: DELEGATE, part: /AppDelegate|didRegister/g, says: 'nothing matches' },
  { path: XCODE_PROJECT, part: /(?<=path = )App/g, says: 'there is no group "App"' },
])('a changed template stops the sync: $path', ({ path, part, says }) => {
  const text = read(path);
  write(path, text.replace(part, 'Other'));
  // Runs the sync script directly, with the variable by which Capacitor tells its hooks the
  // platform: "android/app/build.gradle" gives "android".
  const platform = `CAPACITOR_PLATFORM_NAME=${path.split('/')[0]}`;
  const { succeeds, output } = run('env', platform, 'node', 'tools/native/sync.ts');
  // Restored before the assertions, so that a failure here doesn't spoil the next case.
  write(path, text);
  expect(output).toContain(`Capacitor's template ${path}: ${says}`);
  expect(succeeds).toBe(false);
});
