/*
 * Serves personal conversations and broadcasts from the mail of a school. A conversation has two
 * people, the one who started it first and the recipient second, and several functions rely on
 * that order. A broadcast holds one conversation for each recipient; its sender sees them gathered
 * under the broadcast, while a recipient sees an ordinary thread. Unread messages are kept as a
 * list of user ids, which sending extends and opening clears for the reader. The record functions
 * turn this state into replies.
 */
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

/** An uploaded file, as the app sends it. */
interface SentFile {
  attachment_name: string;
  attachment_type: string;
  /**
   * Not sent back as it is: attachmentsOf turns it into a URL with fileUrl.
   */
  attachment_path: string;
}

/** The class of a student, or of a guardian's child. */
const classOf = ({ students }: School, person: Person) =>
  students.find((student) => student === person || student.guardians.includes(person))?.batch.name;

/** The profile of a person. For guardians, `full_name` is the name of their child. */
function profile(school: School, person: Person) {
  const role = roleOf(school, person);
  const { full_name, profile_photo } = person;
  // A guardian of several students is shown under the name of the first one in the school's list.
  // Without a child, full_name stays undefined.
  const [child] = school.students.filter(({ guardians }) => guardians.includes(person));
  return role === 'guardian'
    ? { role, profile_photo, guardian_name: full_name, full_name: child?.full_name }
    : { role, profile_photo, full_name };
}

/**
 * Makes typed text show as text in HTML. The signs are replaced in one pass, so the ampersand of a
 * new entity is not escaped again. Line breaks must come second, or the tags put in for them would
 * be escaped too.
 */
const escaped = (text: string) =>
  text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`).replaceAll('\n', '<br>');

/** Personal messages, and broadcasts with their replies. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  // Needs at least one message. Messages are added at the end, so the last one is the newest.
  const newest = ({ messages }: Conversation) => messages.at(-1)!.time;
  // Takes anything with a user_id, so it works for an account as well as for a bare id, as find
  // uses it.
  const takesPart = ({ people }: Conversation, { user_id }: { user_id: number }) =>
    people.some((person) => person.user_id === user_id);

  // A missing list of files counts as an empty one.
  const attachmentsOf = (school: School, files: SentFile[] = []): Attachment[] =>
    files.map(({ attachment_name: name, attachment_type: type, attachment_path }) => ({
      name,
      type,
      url: fileUrl(school, attachment_path),
    }));

  // Only messages from the recipient count, so the broadcast itself is no answer. The people are
  // compared as objects, so a reply has to store the person from the conversation, not a copy.
  const isAnswered = ({ messages, people }: Conversation) =>
    messages.some(({ from }) => from === people[1]);

  function conversationRecord(school: School, conversation: Conversation, reader: Account) {
    // The partner is the person who is not the reader, so the same conversation shows a different
    // name to each side.
    const other = conversation.people.find(({ user_id }) => user_id !== reader.user_id)!;
    // A user's id is in the unread list once for each unread message, so two entries give a count
    // of 2. recipient_id is set only for broadcasts, where the thread id alone does not tell the
    // conversations apart.
    return {
      id: conversation.id,
      subject: conversation.subject,
      unread_count: conversation.unread.filter((id) => id === reader.user_id).length,
      last_message_time: newest(conversation).toISOString(),
      is_group: !!conversation.broadcast,
      recipient_id: conversation.broadcast && conversation.people[1].user_id,
      reply_to: {
        is_deleted: !!conversation.left,
        recipient_id: other.user_id,
        profile: conversation.left === 'unknown' ? undefined : profile(school, other),
      },
    };
  }

  function broadcastRecord(broadcast: Broadcast) {
    // Conversations without an answer add nothing to the unread count or the time, but
    // recipient_count includes them: 30 recipients with 2 answers still give 30.
    const answered = broadcast.conversations.filter(isAnswered);
    const unread = answered.flatMap((conversation) => conversation.unread);
    // The time of the broadcast is in the list too, so there is a maximum even when nobody has
    // answered.
    const times = [broadcast.message.time, ...answered.map(newest)];
    return {
      id: broadcast.id,
      subject: broadcast.subject,
      is_group: true,
      unread_count: unread.filter((id) => id === broadcast.from.user_id).length,
      last_message_time: new Date(Math.max(...times.map(Number))).toISOString(),
      recipient_count: broadcast.conversations.length,
      primary_message: { body: broadcast.message.body, attachments: broadcast.message.attachments },
    };
  }

  members.get('/api/messages', (c) => {
    const { school, account } = c.var;
    const { type, page } = c.req.query();
    const { conversations, broadcasts } = mailOf(school);
    const isSentBy = ({ from }: Broadcast) => from.user_id === account.user_id;
    // For the sender, the replies to a broadcast are not in this list, but below the broadcast.
    const isListed = (conversation: Conversation) =>
      conversation.broadcast
        ? conversation.people[1].user_id === account.user_id
        : takesPart(conversation, account);
    // Both kinds of record share the time field, which is all that the sorting needs.
    const threads: { last_message_time: string }[] =
      type === 'group_threads'
        ? broadcasts.filter(isSentBy).map(broadcastRecord)
        : conversations
            .filter(isListed)
            .map((conversation) => conversationRecord(school, conversation, account));
    // ISO texts in UTC sort in the order of time, so comparing them as text puts the newest thread
    // first. Sorting comes before paging, or each page would be sorted only in itself.
    threads.sort((a, b) => b.last_message_time.localeCompare(a.last_message_time));
    return c.json({
      can_message: true,
      message_threads: listFor(school, pageOf(threads, page, 15)),
    });
  });

  /** Finds a conversation of the reader. For a broadcast, finds the one with the person `other`. */
  function find(school: School, reader: Account, id: unknown, other?: unknown) {
    // The conversations of a broadcast can share an id, so several may match for its sender, while
    // taking part keeps out those of other users.
    const found = mailOf(school).conversations.filter(
      (conversation) => conversation.id === Number(id) && takesPart(conversation, reader),
    );
    // A missing other becomes NaN, which equals no id, so the first match is returned. Without a
    // match the result is undefined, which the callers check.
    return (
      found.find((conversation) => takesPart(conversation, { user_id: Number(other) })) ?? found[0]
    );
  }

  // Opening also marks as read: all entries of the reader leave the unread list, and those of the
  // other person stay.
  function openConversation(school: School, conversation: Conversation, reader: Account) {
    conversation.unread = conversation.unread.filter((id) => id !== reader.user_id);
    const other = conversation.people.find(({ user_id }) => user_id !== reader.user_id)!;
    return {
      reply_possible: !conversation.closed && !conversation.left,
      recipient_id: other.user_id,
      messages: conversation.messages.map(({ from, body, time, attachments }) => ({
        // In this reply, the id is a text.
        sender_id: String(from.user_id),
        body,
        message_time: time.toISOString(),
        attachments: listFor(school, attachments),
      })),
    };
  }

  members.get('/api/messages/group_response', (c) => {
    const { school, account } = c.var;
    // The sender of a broadcast names the recipient here to open one answer among those with the
    // same id.
    const conversation = find(school, account, c.req.query('id'), c.req.query('recipient_id'));
    return conversation
      ? c.json(openConversation(school, conversation, account))
      : c.json({ error: 'not found' }, 404);
  });

  members.get('/api/messages/:id{[0-9]+}', (c) => {
    const { school, account } = c.var;
    const { type, page } = c.req.query();
    const id = Number(c.req.param('id'));
    // The user's own broadcasts are tried first. Otherwise the sender would get the conversation
    // with a single recipient instead of the broadcast with its responses.
    const sent = mailOf(school).broadcasts.find(
      (broadcast) => broadcast.id === id && broadcast.from.user_id === account.user_id,
    );
    if (!sent) {
      // Recipients of a broadcast arrive here as well, and they see just their own conversation.
      const conversation = find(school, account, id);
      return conversation
        ? c.json(openConversation(school, conversation, account))
        : c.json({ error: 'not found' }, 404);
    }
    if (type === 'recipients') {
      const recipients = pageOf(sent.conversations, page, 20).map(
        ({ people: [, person] }, index) => ({
          // One recipient has left the school.
          is_deleted: index === 7,
          profile: { ...profile(school, person), batch_name: classOf(school, person) },
        }),
      );
      return c.json({ recipients: listFor(school, recipients) });
    }
    // The filter makes a new array, so the sorting does not change the order of the recipients in
    // the broadcast.
    const responses = sent.conversations
      .filter(isAnswered)
      .sort((a, b) => Number(newest(b)) - Number(newest(a)));
    // The sender cannot answer the broadcast as a whole, but answers a single response through the
    // reply route. response_count covers all answers, while responses holds one page of them.
    return c.json({
      reply_possible: false,
      messages: {
        ...broadcastRecord(sent),
        response_count: responses.length,
        responses: listFor(
          school,
          pageOf(responses, page).map((conversation) => {
            // The second person is the recipient, which here is the one who answered.
            const [, from] = conversation.people;
            const role = roleOf(school, from);
            const { full_name, profile_photo } = from;
            // The profile of a guardian is a list with one entry, and that of others is a plain
            // object.
            return {
              recipient_id: from.user_id,
              role,
              username: from.email,
              profile:
                role === 'guardian'
                  ? [{ guardian_name: full_name, profile_photo }]
                  : { full_name, profile_photo },
              unread_count: conversation.unread.filter((id) => id === account.user_id).length,
              last_message: {
                body: conversation.messages.at(-1)!.body,
                message_time: newest(conversation).toISOString(),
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
    const conversation = find(school, account, thread_id, recipient_id);
    // The same conditions set reply_possible when a conversation is opened. They are tested again
    // because the state can change between opening and answering.
    if (!conversation || conversation.closed || conversation.left)
      return c.json({ success: false, error: 'Nobody may answer here.' });
    // Puts the user first and the partner second. toReversed makes a copy, so the stored order
    // stays as it is; a reversed pair would make isAnswered look for the wrong person.
    const [from, to] =
      conversation.people[0].user_id === account.user_id
        ? conversation.people
        : conversation.people.toReversed();
    conversation.messages.push({
      from,
      body: escaped(body),
      time: new Date(),
      attachments: attachmentsOf(school, attachments),
    });
    // One more entry for the partner, even if there are some already, as the list counts messages
    // and not people.
    conversation.unread.push(to.user_id);
    return c.json({});
  });

  interface Sent {
    subject: string;
    body: string;
    attachments: SentFile[];
    /**
     * For "both", the broadcast goes through students and parents in turn.
     */
    message_to: 'student' | 'parent' | 'both' | 'employee';
    /**
     * Handed to broadcast with its meaning turned round, as the last argument there tells that
     * replies are closed.
     */
    can_reply: boolean;
  }

  // Shared by personal messages and broadcasts. The account must belong to a person of the school.
  const messageOf = (school: School, account: Account, { body, attachments }: Sent): Message => ({
    from: personOf(school, account.user_id)!,
    body: escaped(body),
    time: new Date(),
    attachments: attachmentsOf(school, attachments),
  });

  members.post('/api/messages', async (c) => {
    const { school, account } = c.var;
    const sent = await c.req.json<Sent & { recipient_ids: number[] }>();
    // A personal message goes to one person, so only the first id is used.
    const recipient = personOf(school, sent.recipient_ids[0]);
    if (!recipient) return c.json({ success: false, error: 'This person has left the school.' });
    const mail = mailOf(school);
    const message = messageOf(school, account, sent);
    // The order of the people matters: sender first, recipient second. The thread starts with one
    // unread entry, for the recipient. Reading nextId also moves it on, so the next thread gets
    // another id.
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
        /**
         * Maps the kind of group to group ids, and each of these to "all" or to the ids of
         * selected users.
         */
        recipients: Partial<Record<'departments' | 'batches', Record<string, 'all' | number[]>>>;
      }
    >();
    // A set, so somebody who is found through several groups, such as a guardian with children in
    // two batches, gets the message once.
    const recipients = new Set<Person>();
    // Walks through kinds of groups, then groups, then kinds of people. Group ids are keys of an
    // object and thus texts, so they are turned into numbers. A selected student also brings in
    // the guardians when the message goes to parents, because isSelected looks at the family too.
    for (const [groups, selected] of Object.entries(sent.recipients))
      for (const [id, ids] of Object.entries(selected))
        for (const kind of sent.message_to === 'both'
          ? (['student', 'parent'] as const)
          : [sent.message_to])
          membersOf(school, groups as 'departments' | 'batches', Number(id), kind)
            .filter((person) => ids === 'all' || isSelected(school, person, ids))
            .forEach((person) => recipients.add(person));
    const message = messageOf(school, account, sent);
    const created = broadcast(
      mailOf(school),
      sent.subject,
      message,
      [...recipients],
      !sent.can_reply,
    );
    return c.json({ message_thread: broadcastRecord(created) });
  });

  members.post('/api/messages/apply_actions', (c) => {
    const { school, account } = c.var;
    const { id, recipient_id } = c.req.query();
    // The whole object is kept in a variable, since deleting puts a new list into it. The
    // broadcast has its own list of conversations, so a recipient who deletes a thread still
    // counts as a recipient there.
    const mail = mailOf(school);
    // For the sender of a broadcast, recipient_id picks the conversation to clear. Its first
    // message stays, so newest still has a message to read.
    const conversation = find(school, account, id, recipient_id);
    if (!conversation)
      return c.json({ success: false, error: 'This conversation is gone already.' });
    // The sender of a broadcast deletes only the replies, not the broadcast.
    if (conversation.broadcast?.from.user_id === account.user_id)
      Object.assign(conversation, { messages: conversation.messages.slice(0, 1), unread: [] });
    else mail.conversations = mail.conversations.filter((other) => other !== conversation);
    return c.json({ success: true });
  });
};

/** Whether a person, a guardian or a child of this person is selected. */
const isSelected = ({ students }: School, { user_id }: Person, ids: number[]) =>
  [
    user_id,
    ...students.flatMap(({ user_id: student, guardians }) =>
      student === user_id
        ? guardians.map((guardian) => guardian.user_id)
        : guardians.some((guardian) => guardian.user_id === user_id)
          ? [student]
          : [],
    ),
  ].some((id) => ids.includes(id));
