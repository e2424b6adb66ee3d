/*
 * Generates a school's calendar from rules about the weekday and the day of the month, so the same
 * rules fill past and future months. entriesOn makes the entries of one day, and calendarOf joins
 * them for the whole range and translates them for Arabic schools. calendarFor adds the due days
 * of one student's fees, which depend on the user, and sorts the result by day.
 */
import { HOLIDAYS } from './days.ts';
import { feesOf } from './fees.ts';
import { daysFromNow, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

type Kind = 'exams' | 'holidays' | 'fees' | 'other';

/**
 * `date` is the day under which the entry is sorted. An entry of several days appears once, under
 * its first day, and only its end_date tells how long it lasts.
 */
interface Entry {
  date: string;
  data: {
    title: string;
    event_type: Kind;
    start_date: string;
    end_date: string;
    subject_name?: string;
    event_origin?: string;
    due_date?: string;
    description?: string;
  };
}

/** The calendar covers the last two years and the next one, in days from today. */
const FIRST_DAY = -730;
const LAST_DAY = 365;

const SUBJECTS = ['Mathematics', 'English', 'Physics', 'History and civics', 'Art'];
const CLUBS = [
  'Choir rehearsal in the main hall',
  'Chess club',
  'Swimming gala: Riverside against Hilltop, with tea for all guests afterwards',
  'Robotics workshop',
];

/** The calendar's entries for one day. `offset` is the number of days from today. */
function entriesOn(offset: number): Entry[] {
  const day = daysFromNow(offset);
  const date = dayText(day);
  const [dayOfMonth, weekday] = [day.getDate(), day.getDay()];
  // `rest` is spread last, so it can replace the values above it. Holidays use this to set an
  // end_date on a later day.
  const entry = (
    event_type: Kind,
    title: string,
    from = '00:00',
    to = '23:59',
    rest: Partial<Entry['data']> = {},
  ): Entry => ({
    date,
    data: {
      title,
      event_type,
      start_date: `${date}T${from}:00`,
      end_date: `${date}T${to}:00`,
      ...rest,
    },
  });

  const entries: Entry[] = [];
  for (const { title, first, last, description } of HOLIDAYS)
    if (dayOfMonth === first) {
      // The end is counted from the offset: if the 24th is 10 days from today, a holiday until the
      // 26th ends at offset 10 + 26 - 24 = 12.
      const end_date = `${dayText(daysFromNow(offset + last - first))}T23:59:00`;
      entries.push(entry('holidays', title, '00:00', '23:59', { end_date, description }));
    }
  // The limit keeps the index within the five subjects: the 21st gives floor(21 / 5) = 4, the last
  // one, while the 25th would give 5 and no subject.
  if (weekday === 2 && dayOfMonth < 22) {
    const subject_name = SUBJECTS[Math.floor(dayOfMonth / 5)];
    entries.push(
      entry('exams', 'Class test', '09:30', '11:00', {
        subject_name,
        description: `<p>Bring a pen, a ruler and <b>no phone</b>.</p><p>Topics: www.riverside.example/${encodeURIComponent(subject_name)}. Questions to exams@riverside.example or +44 207-946-0000.</p>`,
      }),
      entry('exams', 'Class test, second group', '11:30', '13:00', { subject_name }),
    );
  }
  if (weekday === 4)
    entries.push(
      entry('other', CLUBS[dayOfMonth % CLUBS.length], '14:00', '15:30', {
        event_origin: 'Club Event',
      }),
    );
  // A month of 31 days has exactly one Wednesday after the 24th. Shorter months can have none.
  if (weekday === 3 && dayOfMonth > 24)
    entries.push(
      entry('other', 'Careers talk: working on a ship', '10:00', '12:00', {
        event_origin: 'Placement Event',
        description: 'For Grade 10 and their guardians.',
      }),
    );
  return entries;
}

const ARABIC: Record<string, string> = {
  'First-of-the-month break': 'عطلة أول الشهر',
  'Short holidays': 'عطلة قصيرة',
  'The office is open from 9 to 11.': 'المكتب مفتوح من الساعة 9 إلى 11.',
  'Pay in the app or at the office.': 'يمكن الدفع في التطبيق أو في المكتب.',
  'Class test': 'اختبار صفي',
  'Class test, second group': 'اختبار صفي، المجموعة الثانية',
  Mathematics: 'الرياضيات',
  English: 'اللغة الإنجليزية',
  Physics: 'الفيزياء',
  'History and civics': 'التاريخ والتربية الوطنية',
  Art: 'الفنون',
  'Choir rehearsal in the main hall': 'تدريب الجوقة في القاعة الكبرى',
  'Chess club': 'نادي الشطرنج',
  'Swimming gala: Riverside against Hilltop, with tea for all guests afterwards':
    'مهرجان السباحة بين مدرستي النور والتل، ويليه الشاي لجميع الضيوف',
  'Robotics workshop': 'ورشة الروبوتات',
  'Careers talk: working on a ship': 'لقاء عن المهن: العمل على متن سفينة',
};

/**
 * Texts without a translation stay as they are, such as the long description of the class test. A
 * missing subject or description becomes an empty text.
 */
function inArabic({ date, data }: Entry): Entry {
  const { title, subject_name = '', description = '' } = data;
  const texts = { title, subject_name, description };
  for (const [key, text] of Object.entries(texts)) texts[key as 'title'] = ARABIC[text] ?? text;
  return { date, data: { ...data, ...texts } };
}

export const calendarOf = perSchool(({ locale }) => {
  // Both ends count, hence the + 1: 365 + 730 + 1 = 1096 days, with today at offset 0.
  const days = Array.from({ length: LAST_DAY - FIRST_DAY + 1 }, (_, index) => FIRST_DAY + index);
  const entries = days.flatMap(entriesOn);
  return locale === 'ar' ? entries.map(inArabic) : entries;
});

/** The calendar of a user. For families, it includes the days on which their fees are due. */
export function calendarFor(school: School, studentId?: number): Entry[] {
  // Without a studentId no fee matches, and the user gets the school's entries alone.
  const dueDays = feesOf(school)
    .filter(({ student }) => student.id === studentId)
    .map(({ name, due_date: date }): Entry => {
      const data = {
        title: name,
        event_type: 'fees' as const,
        start_date: `${date}T00:00:00`,
        end_date: `${date}T00:00:00`,
        due_date: `${date}T12:00:00`,
        description: 'Pay in the app or at the office.',
      };
      return school.locale === 'ar' ? inArabic({ date, data }) : { date, data };
    });
  // Sorting a new array leaves the one from calendarOf in its order. The sort is stable, so on the
  // same day fees come after the school's entries.
  return [...calendarOf(school), ...dueDays].sort((a, b) => a.date.localeCompare(b.date));
}
