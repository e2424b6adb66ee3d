import type { BuildSettings } from './build-settings';

// Stamped into the page when the build is made, so one compiled app serves any school.
const build = JSON.parse(
  document.getElementById('build-settings')?.textContent ?? '{}',
) as BuildSettings;

/** The build's settings. Read them; only `SCHOOL_IDENTITY` is replaced, when a school is chosen. */
export const AppSettings = build.AppSettings;

/** Codes of the languages that the build carries dictionaries for. */
export const available_locales = build.available_locales;
