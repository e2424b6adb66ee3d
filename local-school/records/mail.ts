import type { Person } from './people.ts';
import { perSchool, type School } from './schools.ts';

export interface Attachment {
  name: string;
  type: string;
  url: string;
}

export interface Message {
  from: Person;
  /** HTML. */
  body: string;
  time: Date;
  attachments: Attachment[];
}

/** The messages between two people. A broadcast has one conversation for each recipient. */
export interface Conversation {
  /** The conversations of a broadcast all have the id of the broadcast. */
  id: number;
  subject: string;
  /** The person who began the conversation comes first. */
  people: [Person, Person];
  messages: Message[];
  /** For each unread message, the user id of the person who has not read it. */
  unread: number[];
  broadcast?: Broadcast;
  /** Nobody can reply. */
  closed?: boolean;
  /** Set if the second person has left the school. If "unknown", replies don't contain their profile. */
  left?: 'known' | 'unknown';
}

export interface Broadcast {
  id: number;
  subject: string;
  from: Person;
  message: Message;
  /** One conversation for each recipient. */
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
  },
};

const HOUR = 3_600_000;

function createMail(school: School): Mail {
  const texts = TEXTS[school.locale === 'ar' ? 'ar' : 'en'];
  const mail: Mail = { conversations: [], broadcasts: [], nextId: 1 };
  const [head, teacher, , colleague] = school.employees;
  const file = (name: string): Attachment => ({
    name,
    type: 'application/pdf',
    url: `/local/assets/files/${encodeURIComponent(name)}`,
  });
  const message = (from: Person, body: string, hoursAgo: number, ...attachments: Attachment[]) => ({
    from,
    body,
    time: new Date(Date.now() - hoursAgo * HOUR),
    attachments,
  });

  // The guardian with an account comes first and has the longest conversation.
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
    const hoursAgo = index * index * 1.5 + 0.1;
    const messages = index
      ? [message(teacher, answer, hoursAgo + 1), message(partner, thanks, hoursAgo)]
      : [
          message(mother, hello, 75),
          message(teacher, answer, 71),
          message(mother, thanks, 70),
          message(teacher, request, 25, file(texts.file)),
          message(mother, reply, 0.1, file(texts.file), file(texts.longFile)),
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
    ...school.employees.filter((employee) => employee !== teacher),
    mother,
    ...school.students.filter(({ guardians }) => guardians.includes(mother)),
    ...school.students.filter(({ guardians }) => !guardians.includes(mother)),
    ...school.guardians.filter((guardian) => guardian !== mother),
  ].slice(0, 150);
  const [subject, body] = texts.broadcast;
  const evening = broadcast(mail, subject, message(teacher, body, 30, file(texts.file)), everybody);
  // People of all roles reply, but nobody who has an account.
  [...everybody.slice(4, 9), ...everybody.slice(25, 35), ...everybody.slice(-10)].forEach(
    (recipient, index) => {
      const conversation = evening.conversations.find(({ people }) => people[1] === recipient)!;
      conversation.messages.push(message(recipient, texts.answer, 1 + index));
      if (index < 2) conversation.unread.push(teacher.user_id);
    },
  );
  const [title, text] = texts.unanswered;
  broadcast(mail, title, message(teacher, text, 200), [mother]);
  return mail;
}

/** All messages of a school. The sender and the recipient share the same record. */
export const mailOf = perSchool(createMail);

/** Sends a message to each recipient. They can reply unless the broadcast is `closed`. */
export function broadcast(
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
