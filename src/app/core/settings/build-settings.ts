/**
 * All settings of a build, and the kind of value that each one takes. A build reads them from a file in
 * `builds/`. This file imports nothing, because the build tool uses it too.
 */
const kinds = {
  /** The school's server. The paths of all requests are appended. */
  APP_API_URL: 'address ending with "/"',
  /** The app is for several schools: the user finds schools in a directory, and switches between them. */
  MULTI_SCHOOL_MODE: 'flag',
  /** Tells the server which school a request is for. It changes when the user chooses a school. */
  SCHOOL_IDENTITY: 'text',
  /** The group of schools whose directory the app searches. */
  SCHOOL_GROUP_IDENTITY: 'text',
  DIRECTORY_APP_TOKEN: '32 lowercase hexadecimal digits',
  /** The server of the partner's learning service. */
  MS_DOMAIN: 'address not ending with "/"',
  /** The partner's page that opens the partner's app. */
  LUMORA_APPLINKS_URL: 'address',
  INAPP_LANGUAGE_SWITCHING: 'flag',
  COLOUR_STATUS_BAR: 'colour',
  SCHOOL_NAME: 'text',
  SCHOOL_LOGO: 'text',
  APP_NAME: 'text',
  POWERED_BY_LOGO: 'text',
  POWERED_BY_URL: 'address',
  /** Users sign in with demo accounts. */
  DEMO_MODE: 'flag',
  DEMO_STUDENT: 'text',
  DEMO_PARENT: 'text',
  DEMO_EMPLOYEE: 'text',
  /** The password of a demo account is its name, followed by this text. */
  DEMO_PASSWORD_SUFFIX: 'text',
  PACKAGE_NAME: 'text',
  /** The country in whose App Store an iPhone looks for updates. Without it, that is the US. */
  STORE_COUNTRY: 'two-letter country code',
  /** Domain of the videos that users may put into formatted texts. */
  VIDEO_HOST: 'text',
  /** Server of the default pictures for schools in the directory. */
  SCHOOL_ASSETS_URL: 'address not ending with "/"',
} as const;

type Kind = (typeof kinds)[keyof typeof kinds];

type Optional = 'STORE_COUNTRY';
const OPTIONAL: string[] = ['STORE_COUNTRY'] satisfies Optional[];

export type AppSettingsRecord = {
  -readonly [Key in Exclude<keyof typeof kinds, Optional>]: (typeof kinds)[Key] extends 'flag'
    ? boolean
    : string;
} & { [Key in Optional]?: string };

export interface BuildSettings {
  AppSettings: AppSettingsRecord;
  /** Codes of the languages that the build has texts for. */
  available_locales: string[];
}

// A path without a host is valid too, for a build that runs in the browser, on the school's own server.
const address = /^(https?:\/)?\/\S+$/;

const isValid: Record<Kind, (value: unknown) => boolean> = {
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

/** An address without encryption. Only this machine and private networks are safe without it. */
export const isInsecure = (value: unknown) =>
  /^http:\/\/(?!(localhost|127\.[\d.]+|10\.[\d.]+|192\.168\.[\d.]+|172\.(1[6-9]|2\d|3[01])\.[\d.]+|\[::1\])(:\d+)?(\/|$))/i.test(
    String(value),
  );

/** Returns one sentence for each mistake in the settings of a build. */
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
    if (!(key in settings)) {
      if (!OPTIONAL.includes(key)) faults.push(`"${key}" is missing from AppSettings (${kind}).`);
    } else if (!isValid[kind](settings[key])) faults.push(`"${key}" must be: ${kind}.`);
  }
  for (const key of CONFIDENTIAL)
    if (isInsecure(settings[key]))
      faults.push(`"${key}" must begin with "https://": passwords or tokens go there.`);
  for (const key of Object.keys(settings))
    if (!(key in kinds)) faults.push(`"${key}" is not a known key of AppSettings.`);
  return faults;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
