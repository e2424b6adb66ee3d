/*
 * Gives each account an inbox of repeated sample notifications, newest first, and lets `notify`
 * put new ones on top. The inboxes of a school are built together on first use, which also builds
 * its news, since one sample needs an announcement's id. Later calls change those same inbox
 * objects.
 */
import { newsOf } from './news.ts';
import type { Person } from './people.ts';
import { daysFromNow } from './samples.ts';
import { perSchool, type Account, type School } from './schools.ts';

interface Notification {
  initiator: string;
  /** HTML. */
  content: string;
  created_at: string;
  payload?: { target: string; target_value?: number; link_text?: string };
}

interface Inbox {
  notifications: Notification[];
  /**
   * A separate counter: the notifications themselves do not record whether they were read.
   */
  unread: number;
}

const UNREAD = 3;

type Sample = [initiator: string, content: string, payload?: Notification['payload']];

function samplesFor({ role, rights }: Account, school: School): Sample[] {
  // Taken by position (0, 3 and 4), so the order of the school's employees matters here.
  const [head, , , colleague, applicant] = school.employees.map(({ full_name }) => full_name);
  const forAll: Sample[] = [
    [
      head,
      'published <b>School closes at 13:00 on Friday</b>. Read more at <a href="https://riverside.example/news">riverside.example/news</a>.',
      { target: 'show_news', target_value: newsOf(school)[0].id },
    ],
    ['School calendar', 'Class test: <b>Mathematics</b>', { target: 'view_calendar' }],
    [colleague, 'added 34 photos to <i>Science fair</i>', { target: 'show_gallery_album' }],
    ['Library', 'Lighthouse Road, volume 3, is ready for you at the desk.'],
    [
      'Transport',
      'Line 4 has a new stop at the swimming pool. From Monday on, the bus leaves the old town five minutes earlier in the morning, and on Wednesdays it waits for the choir.',
      { target: 'transport' },
    ],
  ];
  if (role !== 'employee')
    return [['School office', 'The tuition fee is due.', { target: 'view_fees' }], ...forAll];
  const leave: Sample = rights.includes('administrator')
    ? [
        applicant,
        'applied for leave: one day',
        { target: 'employee_leave', link_text: 'approve_leave' },
      ]
    : [head, 'approved your leave', { target: 'employee_leave', link_text: 'view_leave' }];
  return [leave, ...forAll];
}

function inboxOf(account: Account, school: School): Inbox {
  const samples = samplesFor(account, school);
  // Guardians start without notifications, so that the empty list can be tested.
  const length = account.role === 'guardian' ? 0 : 34;
  const notifications = Array.from({ length }, (_, index): Notification => {
    // An employee has six samples, so index 6 repeats the first. Repeats share one `payload`
    // object, and changing it in one entry changes it in the others.
    const [initiator, content, payload] = samples[index % samples.length];
    // The newest is from now, the others are from the mornings before, two for each day.
    const created_at = index
      ? daysFromNow(-Math.ceil(index / 2), index % 2 ? '08:10' : '07:45')
      : new Date();
    return { initiator, content, created_at: created_at.toISOString(), payload };
  });
  return { notifications, unread: Math.min(UNREAD, length) };
}

/**
 * The key is the account object itself, so a copy of an account finds no inbox.
 */
export const inboxesOf = perSchool(
  (school) => new Map(school.accounts.map((account) => [account, inboxOf(account, school)])),
);

/**
 * Sends a notification to all `people` who have an account. `content` is HTML and follows the
 * initiator's name. `payload` names the page that the app opens after a tap.
 */
export function notify(
  school: School,
  people: Person[],
  notification: Omit<Notification, 'created_at'>,
): void {
  // Looping over inboxes, not people, skips people without an account and adds one entry per
  // account even if `people` names somebody twice. A teacher who is also a guardian has two user
  // ids, so only the account of the listed record is notified.
  for (const [{ user_id }, inbox] of inboxesOf(school))
    if (people.some((person) => person.user_id === user_id)) {
      inbox.notifications.unshift({ ...notification, created_at: new Date().toISOString() });
      inbox.unread++;
    }
}
