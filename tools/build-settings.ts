import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { faultsOf, type BuildSettings } from '../src/app/core/settings/build-settings.ts';

const root = new URL('..', import.meta.url);

/** The path of `builds/NAME.json`. A path stays as it is. */
export const settingsFile = (build = 'local'): string =>
  /[./\\]/.test(build) ? build : fileURLToPath(new URL(`builds/${build}.json`, root));

/** The settings of a build. Ends the program when they are unsound. */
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
    console.error(`The build "${build}" can't be made:\n${faults.join('\n')}`);
    process.exit(1);
  }
  return settings as BuildSettings;
}

const missingDictionaries = ({ available_locales }: BuildSettings) =>
  available_locales
    .map((code) => `src/assets/i18n/${code}.json`)
    .filter((path) => !existsSync(new URL(path, root)))
    .map((path) => `There is no dictionary ${path}.`);

/** The page with the settings of a build in it, whether or not it already held some. */
export function stamp(page: string, settings: BuildSettings): string {
  const { APP_NAME, COLOUR_STATUS_BAR, DEMO_MODE } = settings.AppSettings;
  // Whoever has the app can read them.
  const isPublic = (key: string) => DEMO_MODE || !/^DEMO_(?!MODE)/.test(key);
  // "<" would let a text close the script element early.
  const json = JSON.stringify(settings, (key, value: unknown) =>
    isPublic(key) ? value : undefined,
  ).replaceAll('<', '\\u003c');
  return page
    .replace(
      /(http-equiv="Content-Security-Policy" content=").*?(?=")/s,
      (_, tag) => tag + policy(page, settings),
    )
    .replace(/(id="build-settings">).*?(?=<\/script>)/s, (_, tag) => tag + json)
    .replace(/(<title>).*?(?=<\/title>)/s, (_, tag) => tag + escapeHtml(APP_NAME))
    .replace(/(class="first-bar">).*?(?=<\/div>)/s, (_, tag) => tag + escapeHtml(APP_NAME))
    .replace(/(--header: ).*?(?=")/, (_, name) => name + escapeHtml(COLOUR_STATUS_BAR));
}

/**
 * The page runs the app's own scripts and no other, whatever a server's text may hold. Pictures, frames
 * and requests go where they like; where the school's servers are encrypted, frames alone go without:
 * the map of a bus may have an old address. An iPhone serves the app by a scheme of its own, "capacitor:".
 */
function policy(page: string, { AppSettings }: BuildSettings): string {
  const inline = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  );
  const scripts = ["'self'", 'capacitor:', "'wasm-unsafe-eval'", ...inline].join(' ');
  const rules = [`script-src ${scripts}`, "object-src 'none'", "base-uri 'self'"];
  const isEncrypted = [AppSettings.APP_API_URL, AppSettings.MS_DOMAIN].every((address) =>
    /^https:/i.test(address),
  );
  if (isEncrypted) {
    const safe = "'self' capacitor: https: data: blob:";
    rules.push(
      `default-src ${safe}`,
      `style-src ${safe} 'unsafe-inline'`,
      'frame-src https: http:',
    );
  }
  return rules.join('; ');
}

const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

/** Writes the page that the build starts from. */
export function writeIndex(build?: string): BuildSettings {
  const template = readFileSync(new URL('src/index.template.html', root), 'utf8');
  const settings = readSettings(build);
  writeFileSync(new URL('src/index.html', root), stamp(template, settings));
  return settings;
}

if (import.meta.main) writeIndex(process.argv[2]);
