import { listFor, only, pageOf, type Feature } from '../feature.ts';
import {
  broadcast,
  mailOf,
  type Attachment,
  type Broadcast,
  type Conversation,
  type Message,
} from '../records/mail.ts';
import type { Person } from '../records/people.ts';
import { membersOf, personOf, roleOf } from '../records/recipients.ts';
import type { Account, School } from '../records/schools.ts';
import { fileUrl } from '../servers/bucket.ts';

/** As the app names an uploaded file. */
interface SentFile {
  attachment_name: string;
  attachment_type: string;
  attachment_path: string;
}

/** A student's, or that of a guardian's ward. */
const classOf = ({ students }: School, person: Person) =>
  students.find((one) => one === person || one.guardians.includes(person))?.batch.name;

/** The same as a counterpart: guardians have a name of their own there. */
function profile(school: School, person: Person) {
  const role = roleOf(school, person);
  const { full_name, profile_photo } = person;
  const [ward] = school.students.filter(({ guardians }) => guardians.includes(person));
  return role === 'guardian'
    ? { role, profile_photo, guardian_name: full_name, full_name: ward?.full_name }
    : { role, profile_photo, full_name };
}

const escaped = (text: string) =>
  text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`).replaceAll('\n', '<br>');

/** Personal messages, and broadcasts with what comes back. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const newest = ({ messages }: Conversation) => messages.at(-1)!.time;
  const takesPart = ({ people }: Conversation, { user_id }: { user_id: number }) =>
    people.some((one) => one.user_id === user_id);

  const received = (school: School, files: SentFile[] = []): Attachment[] =>
    files.map(({ attachment_name: name, attachment_type: type, attachment_path }) => ({
      name,
      type,
      url: fileUrl(school, attachment_path),
    }));

  const isAnswered = ({ messages, people }: Conversation) =>
    messages.some(({ from }) => from === people[1]);

  function conversationRecord(school: School, one: Conversation, reader: Account) {
    const other = one.people.find(({ user_id }) => user_id !== reader.user_id)!;
    return {
      id: one.id,
      subject: one.subject,
      unread_count: one.unread.filter((id) => id === reader.user_id).length,
      last_message_time: newest(one).toISOString(),
      is_group: !!one.broadcast,
      recipient_id: one.broadcast && one.people[1].user_id,
      reply_to: {
        is_deleted: !!one.left,
        recipient_id: other.user_id,
        profile: one.left === 'unknown' ? undefined : profile(school, other),
      },
    };
  }

  function broadcastRecord(one: Broadcast) {
    const answered = one.conversations.filter(isAnswered);
    const unread = answered.flatMap((conversation) => conversation.unread);
    const times = [one.message.time, ...answered.map(newest)];
    return {
      id: one.id,
      subject: one.subject,
      is_group: true,
      unread_count: unread.filter((id) => id === one.from.user_id).length,
      last_message_time: new Date(Math.max(...times.map(Number))).toISOString(),
      recipient_count: one.conversations.length,
      primary_message: { body: one.message.body, attachments: one.message.attachments },
    };
  }

  members.get('/api/messages', (c) => {
    const { school, account } = c.var;
    const { type, page } = c.req.query();
    const { conversations, broadcasts } = mailOf(school);
    const isSentBy = ({ from }: Broadcast) => from.user_id === account.user_id;
    // What comes back from a broadcast stands below it.
    const isListed = (one: Conversation) =>
      one.broadcast ? one.people[1].user_id === account.user_id : takesPart(one, account);
    const threads: { last_message_time: string }[] =
      type === 'group_threads'
        ? broadcasts.filter(isSentBy).map(broadcastRecord)
        : conversations.filter(isListed).map((one) => conversationRecord(school, one, account));
    threads.sort((a, b) => b.last_message_time.localeCompare(a.last_message_time));
    return c.json({
      can_message: true,
      message_threads: listFor(school, pageOf(threads, page, 15)),
    });
  });

  /** A conversation in which the reader takes part; of a broadcast's many, the one with `other`. */
  function find(school: School, reader: Account, id: unknown, other?: unknown) {
    const found = mailOf(school).conversations.filter(
      (one) => one.id === Number(id) && takesPart(one, reader),
    );
    return found.find((one) => takesPart(one, { user_id: Number(other) })) ?? found[0];
  }

  function read(school: School, one: Conversation, reader: Account) {
    one.unread = one.unread.filter((id) => id !== reader.user_id);
    const other = one.people.find(({ user_id }) => user_id !== reader.user_id)!;
    return {
      reply_possible: !one.closed && !one.left,
      recipient_id: other.user_id,
      messages: one.messages.map(({ from, body, time, attachments }) => ({
        // Some replies write it as a text.
        sender_id: String(from.user_id),
        body,
        message_time: time.toISOString(),
        attachments: listFor(school, attachments),
      })),
    };
  }

  members.get('/api/messages/group_response', (c) => {
    const { school, account } = c.var;
    const one = find(school, account, c.req.query('id'), c.req.query('recipient_id'));
    return one ? c.json(read(school, one, account)) : c.json({ error: 'not found' }, 404);
  });

  members.get('/api/messages/:id{[0-9]+}', (c) => {
    const { school, account } = c.var;
    const { type, page } = c.req.query();
    const id = Number(c.req.param('id'));
    const sent = mailOf(school).broadcasts.find(
      (one) => one.id === id && one.from.user_id === account.user_id,
    );
    if (!sent) {
      const one = find(school, account, id);
      return one ? c.json(read(school, one, account)) : c.json({ error: 'not found' }, 404);
    }
    if (type === 'recipients') {
      const recipients = pageOf(sent.conversations, page, 20).map(({ people: [, one] }, index) => ({
        // Somebody leaves any school.
        is_deleted: index === 7,
        profile: { ...profile(school, one), batch_name: classOf(school, one) },
      }));
      return c.json({ recipients: listFor(school, recipients) });
    }
    const responses = sent.conversations
      .filter(isAnswered)
      .sort((a, b) => Number(newest(b)) - Number(newest(a)));
    return c.json({
      reply_possible: false,
      messages: {
        ...broadcastRecord(sent),
        response_count: responses.length,
        responses: listFor(
          school,
          pageOf(responses, page).map((one) => {
            const [, from] = one.people;
            const role = roleOf(school, from);
            const { full_name, profile_photo } = from;
            return {
              recipient_id: from.user_id,
              role,
              username: from.email,
              profile:
                role === 'guardian'
                  ? [{ guardian_name: full_name, profile_photo }]
                  : { full_name, profile_photo },
              unread_count: one.unread.filter((id) => id === account.user_id).length,
              last_message: {
                body: one.messages.at(-1)!.body,
                message_time: newest(one).toISOString(),
              },
            };
          }),
        ),
      },
    });
  });

  members.post('/api/messages/reply', async (c) => {
    const { school, account } = c.var;
    const { thread_id, recipient_id, body, attachments } = await c.req.json<{
      thread_id: number;
      recipient_id: number;
      body: string;
      attachments: SentFile[];
    }>();
    const one = find(school, account, thread_id, recipient_id);
    if (!one || one.closed || one.left)
      return c.json({ success: false, error: 'Nobody may answer here.' });
    const [from, to] =
      one.people[0].user_id === account.user_id ? one.people : one.people.toReversed();
    one.messages.push({
      from,
      body: escaped(body),
      time: new Date(),
      attachments: received(school, attachments),
    });
    one.unread.push(to.user_id);
    return c.json({});
  });

  interface Sent {
    subject: string;
    body: string;
    attachments: SentFile[];
    message_to: 'student' | 'parent' | 'both' | 'employee';
    can_reply: boolean;
  }

  const messageOf = (school: School, account: Account, { body, attachments }: Sent): Message => ({
    from: personOf(school, account.user_id)!,
    body: escaped(body),
    time: new Date(),
    attachments: received(school, attachments),
  });

  members.post('/api/messages', async (c) => {
    const { school, account } = c.var;
    const sent = await c.req.json<Sent & { recipient_ids: number[] }>();
    const recipient = personOf(school, sent.recipient_ids[0]);
    if (!recipient) return c.json({ success: false, error: 'This person has left the school.' });
    const mail = mailOf(school);
    const message = messageOf(school, account, sent);
    const conversation: Conversation = {
      id: mail.nextId++,
      subject: sent.subject,
      people: [message.from, recipient],
      messages: [message],
      unread: [recipient.user_id],
    };
    mail.conversations.push(conversation);
    return c.json({ message_thread: conversationRecord(school, conversation, account) });
  });

  members.post('/api/messages/create_broadcast_message', staff, async (c) => {
    const { school, account } = c.var;
    const sent = await c.req.json<
      Sent & {
        recipients: Partial<Record<'departments' | 'batches', Record<string, 'all' | number[]>>>;
      }
    >();
    const recipients = new Set<Person>();
    for (const [groups, selected] of Object.entries(sent.recipients))
      for (const [id, ids] of Object.entries(selected))
        for (const kind of sent.message_to === 'both'
          ? (['student', 'parent'] as const)
          : [sent.message_to])
          membersOf(school, groups as 'departments' | 'batches', Number(id), kind)
            .filter((one) => ids === 'all' || isMeant(school, one, ids))
            .forEach((one) => recipients.add(one));
    const message = messageOf(school, account, sent);
    const made = broadcast(mailOf(school), sent.subject, message, [...recipients], !sent.can_reply);
    return c.json({ message_thread: broadcastRecord(made) });
  });

  members.post('/api/messages/apply_actions', (c) => {
    const { school, account } = c.var;
    const { id, recipient_id } = c.req.query();
    const mail = mailOf(school);
    const one = find(school, account, id, recipient_id);
    if (!one) return c.json({ success: false, error: 'This conversation is gone already.' });
    // Who has sent the broadcast loses the answer only.
    if (one.broadcast?.from.user_id === account.user_id)
      Object.assign(one, { messages: one.messages.slice(0, 1), unread: [] });
    else mail.conversations = mail.conversations.filter((other) => other !== one);
    return c.json({ success: true });
  });
};

/** Whoever is selected, or belongs to somebody who is. */
const isMeant = ({ students }: School, { user_id }: Person, ids: number[]) =>
  [
    user_id,
    ...students.flatMap(({ user_id: student, guardians }) =>
      student === user_id
        ? guardians.map((one) => one.user_id)
        : guardians.some((one) => one.user_id === user_id)
          ? [student]
          : [],
    ),
  ].some((id) => ids.includes(id));
