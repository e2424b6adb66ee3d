/*
 * Serves one path for reading and saving push settings, kept per school in a map from account to
 * settings. A GET sends the fixed schema with the stored settings; a POST turns the two times into
 * ISO texts and merges the body into the account's entry. Accounts start out sharing one SAMPLE
 * object, so a save has to put a new object in the map and leave the old one alone.
 */
import type { Feature } from '../feature.ts';
import { perSchool, type Account } from '../records/schools.ts';

type Settings = Record<string, unknown>;

const SCHEMA = {
  notification_enabled: { type: 'boolean' },
  dnd_enabled: { type: 'boolean', parent: 'notification_enabled' },
  dnd_start_time: { type: 'time', parent: 'dnd_enabled' },
  dnd_end_time: { type: 'time', parent: 'dnd_enabled' },
  feature_settings: {
    type: 'hash',
    parent: 'notification_enabled',
    items: {
      news: { type: 'boolean', label: 'Announcements' },
      attendance: { type: 'boolean', label: 'Attendance' },
      events: { type: 'boolean', label: 'Events and holidays' },
      messages: { type: 'boolean', label: 'Messages' },
      gallery: { type: 'boolean', label: 'Photo gallery: new albums, photos and comments' },
    },
  },
};

const SAMPLE = {
  notification_enabled: true,
  dnd_enabled: true,
  dnd_start_time: '2021-10-05T21:00:00.000Z',
  dnd_end_time: '2021-10-05T05:30:00.000Z',
  feature_settings: { news: true, messages: true, events: true },
};

/** At Hilltop, users have no settings until they save some. */
const settingsOf = perSchool(
  ({ accounts, client_id }) =>
    new Map<Account, Settings>(
      client_id === 'hilltop' ? [] : accounts.map((account) => [account, SAMPLE]),
    ),
);

/** The user's settings for pushes. Settings that a request doesn't contain stay as they are. */
export const feature: Feature = ({ members }) => {
  const path = '/api/user_settings/notification_preferences';

  members.get(path, (c) => {
    const push_settings = settingsOf(c.var.school).get(c.var.account);
    // An account without an entry has `data` undefined, and JSON leaves the key out.
    return c.json({ success: true, schema: SCHEMA, data: push_settings && { push_settings } });
  });

  members.post(path, async (c) => {
    const sent = await c.req.json<Settings>();
    // Times that the request leaves out skip the check. One unreadable time ends the request
    // before anything is stored.
    for (const key of ['dnd_start_time', 'dnd_end_time']) {
      if (!(key in sent)) continue;
      const time = new Date(sent[key] as string);
      if (isNaN(time.getTime())) return c.json({ success: false, error: 'This is not a time.' });
      sent[key] = time.toISOString();
    }
    const settings = settingsOf(c.var.school);
    // Later keys win, so `sent` goes last. The merge is shallow: a sent `feature_settings`
    // replaces the whole hash.
    settings.set(c.var.account, { ...settings.get(c.var.account), ...sent });
    return c.json({ success: true });
  });
};
