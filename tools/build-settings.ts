import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { faultsOf, type BuildSettings } from '../src/app/core/settings/build-settings.ts';

const root = new URL('..', import.meta.url);

/** Returns the path of `builds/NAME.json`. If `build` is already a path, returns it unchanged. */
export const settingsFile = (build = 'local'): string =>
  /[./\\]/.test(build) ? build : fileURLToPath(new URL(`builds/${build}.json`, root));

/** Reads the settings of a build. If they are not valid, prints the faults and ends the program. */
export function readSettings(build?: string): BuildSettings {
  const file = settingsFile(build);
  let settings: unknown;
  let faults: string[];
  try {
    settings = JSON.parse(readFileSync(file, 'utf8'));
    faults = faultsOf(settings);
    if (!faults.length) faults = missingDictionaries(settings as BuildSettings);
  } catch (error) {
    faults = [(error as Error).message];
  }
  if (faults.length) {
    console.error(`Can't build the app with the settings in ${file}:\n${faults.join('\n')}`);
    process.exit(1);
  }
  return settings as BuildSettings;
}

const missingDictionaries = ({ available_locales }: BuildSettings) =>
  available_locales
    .map((code) => `src/assets/i18n/${code}.json`)
    .filter((path) => !existsSync(new URL(path, root)))
    .map((path) => `There is no dictionary ${path}.`);

/** Writes the settings of a build into the HTML page, and replaces the settings that are already there. */
export function insertSettings(page: string, settings: BuildSettings): string {
  const { APP_NAME, COLOUR_STATUS_BAR, DEMO_MODE } = settings.AppSettings;
  // Everyone who has the app can read its settings, so only demo builds contain the demo accounts.
  const isPublic = (key: string) => DEMO_MODE || !/^DEMO_(?!MODE)/.test(key);
  // A text that contains "</script>" would end the script element.
  const json = JSON.stringify(settings, (key, value: unknown) =>
    isPublic(key) ? value : undefined,
  ).replaceAll('<', '\\u003c');
  return page
    .replace(
      /(http-equiv="Content-Security-Policy" content=").*?(?=")/s,
      (_, tag) => tag + contentPolicy(page, settings),
    )
    .replace(/(id="build-settings">).*?(?=<\/script>)/s, (_, tag) => tag + json)
    .replace(/(<title>).*?(?=<\/title>)/s, (_, tag) => tag + escapeHtml(APP_NAME))
    .replace(/(class="first-bar">).*?(?=<\/div>)/s, (_, tag) => tag + escapeHtml(APP_NAME))
    .replace(/(--header: ).*?(?=")/, (_, name) => name + escapeHtml(COLOUR_STATUS_BAR));
}

/**
 * Returns the page's Content-Security-Policy. The page runs only the app's own scripts, so scripts in a
 * server's text do nothing. If the school's servers use HTTPS, everything else must use HTTPS, too, except
 * for frames, because the map of a bus may have an HTTP address. On iPhones, the app's own address begins
 * with "capacitor:".
 */
function contentPolicy(page: string, { AppSettings }: BuildSettings): string {
  const scriptHashes = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  );
  const scripts = ["'self'", 'capacitor:', "'wasm-unsafe-eval'", ...scriptHashes].join(' ');
  const rules = [`script-src ${scripts}`, "object-src 'none'", "base-uri 'self'"];
  const usesHttps = [AppSettings.APP_API_URL, AppSettings.MS_DOMAIN].every((address) =>
    /^https:/i.test(address),
  );
  if (usesHttps) {
    const httpsSources = "'self' capacitor: https: data: blob:";
    rules.push(
      `default-src ${httpsSources}`,
      `style-src ${httpsSources} 'unsafe-inline'`,
      'frame-src https: http:',
    );
  }
  return rules.join('; ');
}

const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

/** Writes `src/index.html` with the settings of a build. Angular needs this file to build the app. */
export function writeIndex(build?: string): BuildSettings {
  const template = readFileSync(new URL('src/index.template.html', root), 'utf8');
  const settings = readSettings(build);
  writeFileSync(new URL('src/index.html', root), insertSettings(template, settings));
  return settings;
}

if (import.meta.main) writeIndex(process.argv[2]);
