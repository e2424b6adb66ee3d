/*
 * Builds a school's announcements on the first call of `newsOf` and returns the same array on
 * later calls, so changes to it last as long as the school object. Samples in the school's
 * language come first, then weekly newsletters, and `announcement` turns each short tuple into a
 * full record. Dates count back from that first call. `comment` only returns a record, so a caller
 * from outside has to store it in an announcement itself.
 */
import { daysFromNow } from './samples.ts';
import { perSchool, type Account, type School } from './schools.ts';

interface Comment {
  id: number;
  author_id: number;
  author_name: string;
  content: string;
  created_at: string;
}

interface Announcement {
  id: number;
  title: string;
  content: string;
  created_at: string;
  attachments: { attachment_url: string; content_type: string; file_name: string }[];
  comments: Comment[];
}

/** `daysAgo` is at least 1: announcements are from 07:45, and today's 07:45 can be in the future. */
type Sample = [
  title: string,
  content: string,
  daysAgo: number,
  files?: string[],
  comments?: string[],
];

const CHEERS = [
  'Thank you, it was a wonderful day.',
  'Go Willow!',
  'Who won the relay in the end? We had to leave early, and nobody at home can remember.',
  'Could the next one start an hour later, please? Many of us come straight from the night shift.',
  'Great photos.',
];

/**
 * Keep these newest first, with `daysAgo` below 13, the age of the latest newsletter, because
 * nothing sorts them later. The first entry must stay first: a sample notification quotes its
 * title and takes its id from `newsOf(school)[0]`.
 */
const ENGLISH: Sample[] = [
  [
    'School closes at 13:00 on Friday',
    '<p>The heating is being repaired, so lessons end at <b>13:00</b> on Friday.</p>\n<p>Buses leave at 13:15. Children who cannot be picked up stay in the library until 16:00: please call the office on +44 207-946-0000 by Thursday noon.</p>',
    1,
    [],
    [
      'Does this include the after-school club?',
      'Yes, the club moves to the library that day.',
      'Thank you for telling us early!',
    ],
  ],
  [
    'Science fair: register your project by the end of the month',
    '<p>This year\'s theme is <i>Water</i>. Teams of two to four students from Grade 5 upwards may take part.</p>\n<ul><li>Hand in your idea on one page</li>\n<li>Build it in the lab, Tuesdays and Thursdays</li>\n<li>Show it to the jury in the main hall</li></ul>\n<p>Questions? Write to science@riverside.example or read www.riverside.example/science-fair.</p>\n<p><img src="/local/assets/photos/31.svg" alt="Students at last year\'s fair"></p>',
    2,
    ['Rules of the science fair.pdf', 'Registration form.pdf', 'Last year’s winners.pdf'],
    [
      'Can siblings from different grades form a team?',
      'My daughter has been looking forward to this since last year. Who do we ask about materials that the lab does not have?',
    ],
  ],
  [
    'Results of the sports day',
    '<p>What a day! Thank you to all who ran, jumped, cheered and poured four hundred cups of lemonade.</p>\n<table border="1"><tr><th>House</th><th>Points</th></tr>\n<tr><td>Oak</td><td>412</td></tr>\n<tr><td>Willow</td><td>398</td></tr>\n<tr><td>Birch</td><td>377</td></tr></table>\n<p>The photos are in the gallery.</p>',
    3,
    [],
    Array.from({ length: 34 }, (_, index) => CHEERS[index % CHEERS.length]),
  ],
  [
    'Parents’ evening for Grade 8 and Grade 10: please choose your time with each teacher before Wednesday',
    '<p>Each conversation takes ten minutes. Teachers are in their own classrooms; the list hangs at the entrance.</p>',
    6,
    ['Floor plan.pdf'],
  ],
  ['Lost: one blue lunch box', 'Please bring it to the office. It has a dinosaur on it.', 8],
  [
    'New in the library',
    '<p>Over eighty new books have arrived, among them the whole <i>Lighthouse Road</i> series. Students may borrow <b>three</b> at a time &amp; keep them for two weeks.</p>',
    11,
    ['New books this term.pdf'],
    ['Are there any books in French?'],
  ],
];

const ARABIC: Sample[] = [
  [
    'تنتهي الدراسة يوم الخميس في الساعة الواحدة ظهرًا',
    '<p>تغادر الحافلات في الساعة <b>13:15</b>. للاستفسار يرجى الاتصال بمكتب المدرسة.</p>',
    1,
    [],
    ['شكرًا لإبلاغنا مبكرًا.'],
  ],
  [
    'معرض العلوم: سجّل مشروعك قبل نهاية الشهر',
    '<p>موضوع هذا العام هو <i>الماء</i>. يمكن أن يشارك الطلاب من الصف الخامس فما فوق.</p>',
    2,
    ['شروط المشاركة.pdf'],
  ],
  ['نتائج اليوم الرياضي', '<p>شكرًا لكل من شارك وشجّع!</p>', 5],
];

/** The newest announcements come first. */
export const newsOf = perSchool((school) => {
  const arabic = school.locale === 'ar';
  // Index 0 is number 38, from 13 days ago; index 37 is number 1, from 272 days ago. Every third
  // issue, starting with 38, has a PDF.
  const newsletters = Array.from({ length: 38 }, (_, index): Sample => [
    arabic ? `النشرة الأسبوعية ${38 - index}` : `Newsletter ${38 - index}`,
    arabic
      ? '<p>أخبار الأسبوع: الدروس والأنشطة وقائمة الطعام.</p>'
      : `<p>The week in short: what Grade ${5 + (index % 6)} is working on, what the kitchen cooks and what the clubs are up to.</p>\n<p>Have a good weekend!</p>`,
    13 + 7 * index,
    index % 3 ? [] : [`Newsletter ${38 - index}.pdf`],
  ]);
  const samples = [...(arabic ? ARABIC : ENGLISH), ...newsletters];
  // Ids count down to 1 for the oldest: six English samples and 38 newsletters give 44 to 1. A
  // sample added at the front leaves the other ids unchanged; one added further down raises all
  // ids above it.
  return samples.map((sample, index) => announcement(school, samples.length - index, sample));
});

function announcement(
  school: School,
  id: number,
  [title, content, daysAgo, files = [], comments = []]: Sample,
): Announcement {
  return {
    id,
    title,
    content,
    created_at: daysFromNow(-daysAgo, '07:45').toISOString(),
    attachments: files.map((file_name) => ({
      file_name,
      attachment_url: `/local/assets/files/${encodeURIComponent(file_name)}`,
      content_type: 'application/pdf',
    })),
    comments: comments.map((text, index) => {
      // The id shifts the start, so neighbouring announcements begin with different accounts. With
      // 13 accounts, announcement 44 begins at index 5.
      const author = school.accounts[(id + index) % school.accounts.length];
      // One minute apart from 08:10, so the 34 cheers end at 08:43. From the 51st comment on,
      // `setHours` carries the minutes over: 08:60 becomes 09:00.
      const written = daysFromNow(-daysAgo, `08:${10 + index}`);
      return comment(author, text, written);
    }),
  };
}

/**
 * Shared by all schools and not reset for new ones, so ids stay unique while the process runs, but
 * their values depend on which school's news is built first.
 */
let lastCommentId = 0;
export const comment = (author: Account, content: string, written = new Date()): Comment => ({
  id: ++lastCommentId,
  author_id: author.user_id,
  author_name: author.full_name,
  content,
  created_at: written.toISOString(),
});
