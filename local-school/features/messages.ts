import { fileUrl } from '../servers/bucket.ts';
import { listFor, only, pageOf, perSchool, type Feature } from '../feature.ts';
import type { Person, Student } from '../records/people.ts';
import type { Account, School } from '../records/schools.ts';

interface Attachment {
  name: string;
  type: string;
  url: string;
}

/** As the app names an uploaded file. */
interface SentFile {
  attachment_name: string;
  attachment_type: string;
  attachment_path: string;
}

interface Message {
  from: Person;
  /** Markup. */
  body: string;
  time: Date;
  attachments: Attachment[];
}

/** What two people write to each other, or what the sender of a broadcast and one recipient do. */
interface Conversation {
  /** That of the broadcast, if it belongs to one. */
  id: number;
  subject: string;
  /** Who began it comes first. */
  people: [Person, Person];
  messages: Message[];
  /** User ids, one for each message that somebody has not read. */
  unread: number[];
  broadcast?: Broadcast;
  /** Nobody may answer any longer. */
  closed?: boolean;
  /** The second one has left the school; of some, nothing is known any more. */
  left?: 'known' | 'unknown';
}

interface Broadcast {
  id: number;
  subject: string;
  from: Person;
  message: Message;
  /** One for each recipient. */
  conversations: Conversation[];
}

interface Mail {
  conversations: Conversation[];
  broadcasts: Broadcast[];
  nextId: number;
}

const TEXTS = {
  en: {
    subjects: [
      'Field trip on Friday',
      'Question about the fractions that we did in the last lesson before the holidays',
      'Swap of the third lesson',
      'Noah is at the dentist until the lunch break',
      'Sports shoes',
      'New address',
      'Guitar lessons',
    ],
    bodies: [
      'Good morning. Does she need boots for the trip, or are <b>sports shoes</b> enough?',
      'Boots, please. The path along the river is muddy.',
      'Thank you!',
      'The slip is still missing. Please sign it and send it back by Thursday: https://riverside.example/trips or call +44 20 7946 0000.',
      'Here it is, with her health card.',
    ],
    broadcast: ['Parents’ evening', '<p>Parents’ evening moves to <b>Thursday</b>.</p>'],
    unanswered: ['Lost property', '<p>A blue scarf &amp; one glove wait at the gate.</p>'],
    answer: 'We will be there &amp; bring cake.',
    file: 'Permission slip.pdf',
    longFile: 'Health_card_Amara_Okafor_with_all_vaccinations_2026.pdf',
    wardOf: 'Parent of',
  },
  ar: {
    subjects: ['رحلة يوم الخميس', 'سؤال عن اختبار الكسور', 'تبديل الحصة الثالثة', 'العنوان الجديد'],
    bodies: [
      'صباح الخير. هل تحتاج سارة إلى حذاء طويل للرحلة أم يكفي <b>الحذاء الرياضي</b>؟',
      'الحذاء الطويل من فضلك، الطريق موحل.',
      'شكرًا!',
      'ما زالت الموافقة ناقصة. يرجى توقيعها وإرسالها قبل يوم الخميس.',
      'تفضل، ومعها البطاقة الصحية.',
    ],
    broadcast: ['لقاء أولياء الأمور', '<p>ينتقل لقاء أولياء الأمور إلى يوم <b>الخميس</b>.</p>'],
    unanswered: ['المفقودات', '<p>وشاح أزرق وقفاز واحد عند البوابة.</p>'],
    answer: 'سنكون هناك بإذن الله.',
    file: 'موافقة الرحلة.pdf',
    longFile: 'البطاقة الصحية.pdf',
    wardOf: 'ولي أمر',
  },
};

const textsOf = ({ client_id }: School) => TEXTS[client_id === 'alnoor' ? 'ar' : 'en'];

const HOUR = 3_600_000;

function samples(school: School): Mail {
  const texts = textsOf(school);
  const mail: Mail = { conversations: [], broadcasts: [], nextId: 1 };
  const [head, teacher, , colleague] = school.employees;
  const file = (name: string): Attachment => ({
    name,
    type: 'application/pdf',
    url: `/local/assets/files/${encodeURIComponent(name)}`,
  });
  const say = (from: Person, body: string, hoursAgo: number, ...attachments: Attachment[]) => ({
    from,
    body,
    time: new Date(Date.now() - hoursAgo * HOUR),
    attachments,
  });

  // The guardian with an account comes first, and has most to tell.
  const [mother] = school.students[0].guardians;
  const partners = [
    mother,
    school.students[1],
    colleague,
    ...school.guardians.slice(1, 20),
    ...school.students.slice(2, 19),
    head,
  ];
  partners.forEach((partner, index) => {
    const [hello, answer, thanks, request, reply] = texts.bodies;
    const age = index * index * 1.5 + 0.1;
    const messages = index
      ? [say(teacher, answer, age + 1), say(partner, thanks, age)]
      : [
          say(mother, hello, 75),
          say(teacher, answer, 71),
          say(mother, thanks, 70),
          say(teacher, request, 25, file(texts.file)),
          say(mother, reply, 0.1, file(texts.file), file(texts.longFile)),
        ];
    mail.conversations.push({
      id: mail.nextId++,
      subject: texts.subjects[index % texts.subjects.length],
      people: [teacher, partner],
      messages,
      unread: Array<number>([2, 1][index] ?? 0).fill(teacher.user_id),
      closed: index === 3,
      left: index === 5 ? 'known' : index === 6 ? 'unknown' : undefined,
    });
  });

  const everybody = [
    ...school.employees.filter((one) => one !== teacher),
    mother,
    ...school.students.filter(({ guardians }) => guardians.includes(mother)),
    ...school.students.filter(({ guardians }) => !guardians.includes(mother)),
    ...school.guardians.filter((one) => one !== mother),
  ].slice(0, 150);
  const [subject, body] = texts.broadcast;
  const evening = broadcast(mail, subject, say(teacher, body, 30, file(texts.file)), everybody);
  // From all roles, but not from who has a login.
  [...everybody.slice(4, 9), ...everybody.slice(25, 35), ...everybody.slice(-10)].forEach(
    (recipient, index) => {
      const conversation = evening.conversations.find(({ people }) => people[1] === recipient)!;
      conversation.messages.push(say(recipient, texts.answer, 1 + index));
      if (index < 2) conversation.unread.push(teacher.user_id);
    },
  );
  const [title, text] = texts.unanswered;
  broadcast(mail, title, say(teacher, text, 200), [mother]);
  return mail;
}

/** All mail of a school: what one login writes, the other finds. */
export const mailOf = perSchool(samples);

/** Sends a message to each recipient, who may answer unless it is `closed`. */
function broadcast(
  mail: Mail,
  subject: string,
  message: Message,
  recipients: Person[],
  closed = false,
): Broadcast {
  const id = mail.nextId++;
  const sent: Broadcast = { id, subject, from: message.from, message, conversations: [] };
  sent.conversations = recipients.map((recipient) => ({
    id,
    subject,
    people: [message.from, recipient],
    messages: [message],
    unread: [recipient.user_id],
    broadcast: sent,
    closed,
  }));
  mail.broadcasts.push(sent);
  mail.conversations.push(...sent.conversations);
  return sent;
}

function roleOf(school: School, { user_id }: Person): string {
  if (school.students.some((one) => one.user_id === user_id)) return 'student';
  if (school.guardians.some((one) => one.user_id === user_id)) return 'guardian';
  return school.employees[0].user_id === user_id ? 'admin' : 'employee';
}

function everybodyAt({ employees, students, guardians }: School): Person[] {
  return [...employees, ...students, ...guardians];
}

function personOf(school: School, userId: number | string): Person | undefined {
  return everybodyAt(school).find(({ user_id }) => user_id === Number(userId));
}

/** Somebody as a contact. */
function contact(school: School, person: Person) {
  const role = roleOf(school, person);
  const employee = school.employees.find((one) => one === person);
  const student = school.students.find((one) => one === person);
  const wards = school.students.filter(({ guardians }) => guardians.includes(person));
  return {
    id: person.id,
    recipient_id: person.user_id,
    full_name: person.full_name,
    role,
    profile_photo: person.profile_photo,
    tag_line:
      employee?.job_title ??
      student?.batch.full_name ??
      `${textsOf(school).wardOf} ${wards.map(({ full_name }) => full_name).join(', ')}`,
    employee_number: employee?.employee_number,
    admission_no: student?.admission_no,
    batch_course_name: student?.batch.course.course_name,
    batch_name: student?.batch.name,
  };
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

interface Rights {
  employees?: boolean;
  students?: boolean;
  parents?: boolean;
  frequent?: boolean;
  /** An administrator is named whom one can ask for help. */
  help?: boolean;
}

/** Each of these accounts sees another form of the list of contacts. */
const RIGHTS: Record<string, Rights> = {
  admin: { employees: true, students: true, parents: true, frequent: true },
  teacher: { students: true, parents: true, frequent: true },
  gate: { employees: true, frequent: true, help: true },
  colleague: { employees: true, students: true, frequent: true },
  student: { frequent: true, help: true },
  guardian: { help: true },
};

const rightsOf = ({ username, role }: Account) =>
  RIGHTS[username] ?? RIGHTS[role === 'employee' ? 'teacher' : role];

function contactsOf(school: School, { username, role, students }: Account): Person[] {
  const teachers = (student: Student) =>
    student.batch.subjects.flatMap((subject) => subject.teachers);
  if (username === 'colleague' || username === 'gate') return [];
  if (role === 'employee') return [school.students[0].guardians[0], ...school.students.slice(0, 4)];
  return [...new Set(students.flatMap(teachers))];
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

  members.get('/api/messages/quick_contacts', (c) => {
    const { school, account } = c.var;
    const rights = rightsOf(account);
    const entry = (person: Person) => ({
      role: roleOf(school, person),
      profile: contact(school, person),
    });
    const contacts = contactsOf(school, account).map(entry);
    const classmates = school.students.filter(
      ({ batch, user_id }) => batch === account.students[0]?.batch && user_id !== account.user_id,
    );
    return c.json({
      message_permissions: {
        show_frequent: !!rights.frequent,
        can_message_employees: !!rights.employees,
        can_message_students: !!rights.students,
        can_message_parents: !!rights.parents,
      },
      // Without anybody to ask, the list may be missing or empty.
      admin: rights.help
        ? [entry(school.employees[0])]
        : account.username === 'colleague'
          ? []
          : undefined,
      recipients:
        account.role === 'student'
          ? { frequent: contacts.slice(0, 2), students: classmates.map(entry), teachers: contacts }
          : contacts,
    });
  });

  members.get('/api/messages/recipients', (c) => {
    const { school, account } = c.var;
    const query = (c.req.query('query') ?? '').trim().toLowerCase();
    const { employees, students, parents } = rightsOf(account);
    const allowed: Record<string, boolean | undefined> = {
      admin: employees,
      employee: employees,
      student: students,
      guardian: parents,
    };
    const results = everybodyAt(school)
      .filter((one) => one.user_id !== account.user_id && allowed[roleOf(school, one)])
      .filter(({ full_name }) => query && full_name.toLowerCase().includes(query))
      .slice(0, 40)
      .map((one) => ({ role: roleOf(school, one), profile: contact(school, one) }));
    return c.json({ results: listFor(school, results) });
  });

  members.get('/api/messages/can_message_both', (c) => {
    const id = Number(c.req.query('recipient_id'));
    const index = c.var.school.students.findIndex(({ user_id }) => user_id === id);
    return c.json({
      result: { status: index % 5 !== 4, disable_parent: index % 5 === 3, disable_student: false },
    });
  });

  members.get('/api/messages/available_departments', staff, (c) => {
    const { school } = c.var;
    const departments = school.departments.map(({ id, name }) => ({
      id,
      name,
      total_employees: membersOf(school, 'departments', id, 'employee').length,
    }));
    return c.json({ success: true, departments: listFor(school, departments) });
  });

  for (const [path, kind, count] of [
    ['available_batches', 'student', 'total_students'],
    ['available_parent_batches', 'parent', 'total_parents'],
  ] as const)
    members.get(`/api/messages/${path}`, staff, (c) => {
      const { school } = c.var;
      const batches = school.batches.map(({ id, full_name }) => ({
        id,
        full_name,
        [count]: membersOf(school, 'batches', id, kind).length,
      }));
      return c.json({ success: true, batches: listFor(school, batches) });
    });

  for (const [path, groups, kind, name] of [
    ['department_employees', 'departments', 'employee', 'employees'],
    ['batch_students', 'batches', 'student', 'students'],
    ['batch_parents', 'batches', 'parent', 'parents'],
  ] as const)
    members.get(`/api/messages/${path}`, staff, (c) => {
      const { school } = c.var;
      const { department_id, batch_id } = c.req.query();
      const people = membersOf(school, groups, Number(department_id ?? batch_id), kind);
      return c.json({
        success: true,
        [name]: listFor(
          school,
          people.map((one) => contact(school, one)),
        ),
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

  members.get('/api/messages/:id', (c) => {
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

function membersOf(
  { employees, students }: School,
  groups: 'departments' | 'batches',
  id: number,
  kind: 'student' | 'parent' | 'employee',
): Person[] {
  if (groups === 'departments') return employees.filter(({ department }) => department.id === id);
  const inClass = students.filter(({ batch }) => batch.id === id);
  return kind === 'student' ? inClass : [...new Set(inClass.flatMap(({ guardians }) => guardians))];
}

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
