import {
  editableSettings,
  missingTimes,
  Schema,
  schemaOf,
  Settings,
  settingsToSend,
  startValues,
} from './preferences';

const schema: Schema = {
  notification_enabled: { type: 'boolean' },
  dnd_enabled: { type: 'boolean', parent: 'notification_enabled' },
  dnd_start_time: { type: 'time', parent: 'dnd_enabled' },
  dnd_end_time: { type: 'time', parent: 'dnd_enabled' },
  feature_settings: {
    type: 'hash',
    parent: 'notification_enabled',
    items: { news: { type: 'boolean', label: 'News' }, chat: { type: 'boolean', label: 'Chat' } },
  },
  tone: { type: 'text' },
};
const start = (push_settings?: Partial<Settings>) =>
  startValues({ schema, data: { push_settings } }, '2026-10-05');

describe('the preferences at the start', () => {
  it('are on by default, except single features', () => {
    expect(start()).toEqual({
      notification_enabled: true,
      dnd_enabled: true,
      dnd_start_time: '',
      dnd_end_time: '',
      feature_settings: { news: false, chat: false },
      tone: '',
    });
  });

  it('are what the user chose, with the stored time in UTC', () => {
    const chosen = {
      dnd_enabled: false,
      // Berlin has no such hour, because summer time starts. Read as local time, it would become 03:30.
      dnd_start_time: '2026-03-29T02:30:00.000Z',
      feature_settings: { chat: true },
    };
    expect(start(chosen)).toMatchObject({
      notification_enabled: true,
      dnd_enabled: false,
      dnd_start_time: '2026-03-29T02:30:00Z',
      dnd_end_time: '2026-10-05T00:00:00Z',
      feature_settings: { news: false, chat: true },
    });
  });
});

it('leaves out settings that are null', () => {
  const { tone } = schema;
  const group = { type: 'hash', items: { news: null, chat: tone } };
  const sent = { tone, group, sound: null } as unknown as Schema;
  expect(schemaOf({ schema: sent })).toEqual({
    tone: { ...tone, items: {} },
    group: { type: 'hash', items: { chat: tone } },
  });
});

describe('a setting', () => {
  const all = Object.keys(schema);
  const times = ['dnd_start_time', 'dnd_end_time'];
  const none: string[] = [];

  it.each([
    { off: none, locked: none, missing: times },
    { off: ['dnd_enabled'], locked: times, missing: none },
    // "Do not disturb" is still on, but the setting above it is off, so its times are not required.
    {
      off: ['notification_enabled'],
      locked: ['dnd_enabled', ...times, 'feature_settings'],
      missing: none,
    },
  ])('is editable while all settings above it are on; off: $off', ({ off, locked, missing }) => {
    const settings = { ...start(), ...Object.fromEntries(off.map((name) => [name, false])) };
    const editable = editableSettings(schema, settings);
    expect(all.filter((name) => !editable.has(name))).toEqual(locked);
    expect(missingTimes(settings, editable)).toEqual(missing);
    expect(Object.keys(settingsToSend(settings, editable))).toEqual(
      all.filter((name) => !locked.includes(name)),
    );
  });
});

it("sends times in the phone's time zone", () => {
  const settings = start({ dnd_start_time: '2021-10-05T22:00:00.000Z' });
  const sent = settingsToSend(settings, editableSettings(schema, settings))['dnd_start_time'];
  expect(sent).toMatch(/^[A-Z][a-z]{2} Oct 0\d 2021 \d\d:\d\d:00 GMT[+-]\d{4} \(.+\)$/);
  expect(Date.parse(sent as string)).toBe(Date.UTC(2021, 9, 5, 22));
});
