import type { BuildSettings } from './build-settings';

// Each build writes its settings into the HTML page, so the compiled code is the same for all schools.
const build = JSON.parse(
  document.getElementById('build-settings')?.textContent ?? '{}',
) as BuildSettings;

/**
 * The settings of this build, explained in `build-settings.ts`: `AppSettings.APP_API_URL`. They never change,
 * except `SCHOOL_IDENTITY` when the user chooses a school.
 */
export const AppSettings = build.AppSettings;

/** Codes of the languages that this build has texts for. */
export const available_locales = build.available_locales;
