import { Reply } from '../../core/http/reply';

/** Which settings the server offers, in the order in which they build on each other. */
export type Schema = Record<string, SettingSchema>;

interface SettingSchema {
  /** "hash" is a group; whatever is neither that nor "boolean" is a text. */
  type: string;
  /** Another setting that must be on for this one to count. */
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

/** Both hold a moment, of which only the time of day counts: 2021-10-05T22:00:00Z. */
export const TIMES = ['dnd_start_time', 'dnd_end_time'];

/** A school may leave a place empty: such a setting is not there. */
export function schemaOf({ schema }: { schema?: Partial<Schema> | null }): Schema {
  const filled = <One>(record: Partial<Record<string, One | null>> = {}) =>
    Object.fromEntries(Object.entries(record).filter(([, one]) => one)) as Record<string, One>;
  return mapValues(filled(schema ?? {}), (_, one) => ({ ...one, items: filled(one.items ?? {}) }));
}

/** The user's choices. Where he made none, settings are on and single features off. */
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

/** A time that can't be read is missing, and asked for. */
function readTime(text: string | null | undefined, today: string): string {
  const moment = `${text ? text.slice(0, 'YYYY-MM-DDTHH:mm:ss'.length) : `${today}T00:00:00`}Z`;
  return isNaN(Date.parse(moment)) ? '' : moment;
}

/** The settings that count: all above them are on. */
export function editableSettings(schema: Schema, settings: Settings): Set<string> {
  const editable = new Set<string>();
  for (const [name, { parent }] of Object.entries(schema))
    if (!parent || (editable.has(parent) && settings[parent] === true)) editable.add(name);
  return editable;
}

/** Who wants his peace must say from when to when. */
export const missingTimes = (settings: Settings, editable: Set<string>): string[] =>
  settings['dnd_enabled'] === true
    ? TIMES.filter((name) => editable.has(name) && !settings[name])
    : [];

/** What the server is told: times in the phone's zone, like Wed Oct 06 2021 03:30:00 GMT+0530 (…). */
export const settingsToSend = (settings: Settings, editable: Set<string>): Settings =>
  Object.fromEntries(
    [...editable].map((name) => {
      const value = settings[name];
      return [name, TIMES.includes(name) && value ? new Date(value as string).toString() : value];
    }),
  );

/** One switch for each feature, by name. */
export const featureSwitches = (schema: Schema, settings: Settings) =>
  Object.entries(schema['feature_settings']?.items ?? {})
    .map(([name, { label }]) => ({
      name,
      label,
      isOn: (settings['feature_settings'] as Group)[name] === true,
    }))
    .sort((one, other) => (one.name < other.name ? -1 : 1));
