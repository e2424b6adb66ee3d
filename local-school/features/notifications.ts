import { listFor, pageOf, type Feature } from '../feature.ts';
import { inboxesOf } from '../records/notifications.ts';

/** The notifications of a user. When the app loads them, they are all marked as read. */
export const feature: Feature = ({ members }) => {
  members.get('/api/notifications/unread_count', (c) =>
    c.json({ count: inboxesOf(c.var.school).get(c.var.account)!.unread }),
  );

  members.get('/api/notifications', (c) => {
    const inbox = inboxesOf(c.var.school).get(c.var.account)!;
    inbox.unread = 0;
    const notifications = pageOf(inbox.notifications, c.req.query('page'));
    return c.json({ notifications: listFor(c.var.school, notifications) });
  });
};
