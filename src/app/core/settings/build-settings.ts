/**
 * What a build of the app is made with: one JSON file in `builds/`. This file holds the contract,
 * for the app and for the tool that checks and stamps the settings; so it imports nothing.
 */
const kinds = {
  /** The school server's API; every path is appended to it. */
  APP_API_URL: 'address ending with "/"',
  /** The build serves many schools: directory search, saved schools, switching. */
  MULTI_SCHOOL_MODE: 'flag',
  /** Tells the server which school is meant. The one setting that changes at run time. */
  SCHOOL_IDENTITY: 'text',
  /** The group whose directory is searched. */
  SCHOOL_GROUP_IDENTITY: 'text',
  DIRECTORY_APP_TOKEN: '32 lowercase hexadecimal digits',
  /** The partner learning service's API. */
  MS_DOMAIN: 'address not ending with "/"',
  /** Where the partner service takes over a user. */
  LUMORA_APPLINKS_URL: 'address',
  INAPP_LANGUAGE_SWITCHING: 'flag',
  COLOUR_STATUS_BAR: 'colour',
  SCHOOL_NAME: 'text',
  SCHOOL_LOGO: 'text',
  APP_NAME: 'text',
  POWERED_BY_LOGO: 'text',
  POWERED_BY_URL: 'address',
  /** Sign-in leads to the demo accounts. */
  DEMO_MODE: 'flag',
  DEMO_STUDENT: 'text',
  DEMO_PARENT: 'text',
  DEMO_EMPLOYEE: 'text',
  /** Appended to a demo account's name, it makes that account's password. */
  DEMO_PASSWORD_SUFFIX: 'text',
  PACKAGE_NAME: 'text',
  /** The country in whose App Store an iPhone looks for updates. */
  STORE_COUNTRY: 'two-letter country code',
  /** Where the videos lie that texts may embed: a domain. */
  VIDEO_HOST: 'text',
  /** Host of the default pictures of directory schools. */
  SCHOOL_ASSETS_URL: 'address not ending with "/"',
} as const;

type Kind = (typeof kinds)[keyof typeof kinds];

export type AppSettingsRecord = {
  -readonly [Key in keyof typeof kinds]: (typeof kinds)[Key] extends 'flag' ? boolean : string;
};

export interface BuildSettings {
  AppSettings: AppSettingsRecord;
  /** Codes of the languages that the build carries dictionaries for. */
  available_locales: string[];
}

// A path alone is an address too: a build for the browser may share its server's origin.
const address = /^(https?:\/)?\/\S+$/;

const fits: Record<Kind, (value: unknown) => boolean> = {
  flag: (value) => typeof value === 'boolean',
  text: (value) => typeof value === 'string',
  colour: (value) => typeof value === 'string' && /^#([0-9a-f]{3}|[0-9a-f]{6})$/i.test(value),
  'two-letter country code': (value) => typeof value === 'string' && /^[a-z]{2}$/i.test(value),
  address: (value) => typeof value === 'string' && address.test(value),
  'address ending with "/"': (value) =>
    typeof value === 'string' && address.test(value) && value.endsWith('/'),
  'address not ending with "/"': (value) =>
    typeof value === 'string' && address.test(value) && !value.endsWith('/'),
  '32 lowercase hexadecimal digits': (value) =>
    typeof value === 'string' && /^[0-9a-f]{32}$/.test(value),
};

const CONFIDENTIAL = ['APP_API_URL', 'MS_DOMAIN', 'LUMORA_APPLINKS_URL'];

/** Without encryption, only this machine and private networks are safe. */
export const isReadOnTheWay = (value: unknown) =>
  /^http:\/\/(?!(localhost|127\.[\d.]+|10\.[\d.]+|192\.168\.[\d.]+|172\.(1[6-9]|2\d|3[01])\.[\d.]+|\[::1\])(:\d+)?(\/|$))/i.test(
    String(value),
  );

/** What is wrong with the settings of a build, a sentence each; empty when they are sound. */
export function faultsOf(build: unknown): string[] {
  if (!isRecord(build)) return ['The build file must hold a JSON object.'];
  const { AppSettings: settings, available_locales: locales, ...others } = build;
  const faults = Object.keys(others).map((key) => `"${key}" is not a known key.`);
  if (
    !Array.isArray(locales) ||
    !locales.length ||
    locales.some((code) => typeof code !== 'string')
  )
    faults.push('"available_locales" must be a list of language codes.');
  if (!isRecord(settings)) return [...faults, '"AppSettings" must be an object.'];
  for (const [key, kind] of Object.entries(kinds)) {
    if (!(key in settings)) faults.push(`"${key}" is missing from AppSettings (${kind}).`);
    else if (!fits[kind](settings[key])) faults.push(`"${key}" must be: ${kind}.`);
  }
  for (const key of CONFIDENTIAL)
    if (isReadOnTheWay(settings[key]))
      faults.push(`"${key}" must begin with "https://": passwords or tokens go there.`);
  for (const key of Object.keys(settings))
    if (!(key in kinds)) faults.push(`"${key}" is not a known key of AppSettings.`);
  return faults;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
