import { Reply } from '../../core/http/reply';

/** The settings that the server offers. A setting comes after the `parent` that it depends on. */
export type Schema = Record<string, SettingSchema>;

interface SettingSchema {
  /** "boolean", or "hash" for a group. All other types are texts. */
  type: string;
  /** This setting only has an effect while its parent is on. */
  parent?: string;
  items?: Record<string, { type: string; label: string }>;
}

type Value = boolean | string;
type Group = Record<string, Value>;
export type Settings = Record<string, Value | Group>;

export interface SettingsReply extends Reply {
  schema: Schema;
  data?: { push_settings?: Partial<Settings> };
}

/** Settings with a date and a time, such as 2021-10-05T22:00:00Z. Only the time of day matters. */
export const TIMES = ['dnd_start_time', 'dnd_end_time'];

/** The server may send null for a setting. Such settings are left out. */
export function schemaOf({ schema }: { schema?: Partial<Schema> | null }): Schema {
  const withoutNulls = <Value>(record: Partial<Record<string, Value | null>> = {}) =>
    Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Record<
      string,
      Value
    >;
  return mapValues(withoutNulls(schema ?? {}), (_, setting) => ({
    ...setting,
    items: withoutNulls(setting.items ?? {}),
  }));
}

/** The user's choices. By default, settings are on and single features are off. */
export function startValues({ schema, data }: SettingsReply, today: string): Settings {
  const stored = data?.push_settings;
  const valueOf = (name: string, { type, items = {} }: SettingSchema): Value | Group => {
    const value = stored?.[name];
    if (type === 'hash')
      return mapValues(
        items,
        (item, { type }) =>
          (value as Group | undefined)?.[item] ?? (type === 'boolean' ? false : ''),
      );
    if (stored && TIMES.includes(name)) return readTime(value as string, today);
    return value ?? (type === 'boolean' ? true : '');
  };
  return mapValues(schema, valueOf);
}

const mapValues = <From, To>(
  record: Record<string, From>,
  change: (name: string, value: From) => To,
) => Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(name, value)]));

/** Returns an empty text if the stored time is invalid. The user must then choose a time. */
function readTime(text: string | null | undefined, today: string): string {
  const moment = `${text ? text.slice(0, 'YYYY-MM-DDTHH:mm:ss'.length) : `${today}T00:00:00`}Z`;
  return isNaN(Date.parse(moment)) ? '' : moment;
}

/** The settings whose parents are all on. */
export function editableSettings(schema: Schema, settings: Settings): Set<string> {
  const editable = new Set<string>();
  for (const [name, { parent }] of Object.entries(schema))
    if (!parent || (editable.has(parent) && settings[parent] === true)) editable.add(name);
  return editable;
}

/** "Do not disturb" needs a start and an end. */
export const missingTimes = (settings: Settings, editable: Set<string>): string[] =>
  settings['dnd_enabled'] === true
    ? TIMES.filter((name) => editable.has(name) && !settings[name])
    : [];

/** The server expects times in the phone's zone, such as "Wed Oct 06 2021 03:30:00 GMT+0530 (…)". */
export const settingsToSend = (settings: Settings, editable: Set<string>): Settings =>
  Object.fromEntries(
    [...editable].map((name) => {
      const value = settings[name];
      return [name, TIMES.includes(name) && value ? new Date(value as string).toString() : value];
    }),
  );

/** One switch for each feature, sorted by name. */
export const featureSwitches = (schema: Schema, settings: Settings) =>
  Object.entries(schema['feature_settings']?.items ?? {})
    .map(([name, { label }]) => ({
      name,
      label,
      isOn: (settings['feature_settings'] as Group)[name] === true,
    }))
    .sort((a, b) => (a.name < b.name ? -1 : 1));
