import { useDateLocale } from '../../core/dates/dates';
import { CalendarEventData, calendarRows, dayBeyond, EventTab, timeText } from './calendar';

describe('dayBeyond', () => {
  afterEach(() => vi.unstubAllEnvs());

  it.each([
    {
      zone: 'UTC',
      first: '2024-03-10',
      last: '2024-02-28',
      days: '2024-3-9 2024-2-29',
      why: 'leap year',
    },
    {
      zone: 'UTC',
      first: '2024-01-01',
      last: '2024-12-31',
      days: '2023-12-31 2025-1-1',
      why: 'turn of the year',
    },
    {
      zone: 'America/Los_Angeles',
      first: '2024-03-05',
      last: '2024-03-05',
      days: '2024-3-4 2024-3-6',
      why: 'a date without a time is a local day, even west of Greenwich',
    },
    {
      zone: 'America/Los_Angeles',
      first: '2024-03-11',
      last: '2024-03-10',
      days: '2024-3-10 2024-3-11',
      why: 'a day of 23 hours',
    },
    {
      zone: 'Europe/Berlin',
      first: '2024-10-28',
      last: '2024-10-27',
      days: '2024-10-27 2024-10-28',
      why: 'a day of 25 hours',
    },
    {
      zone: 'America/Santiago',
      first: '2024-09-09',
      last: '2024-09-07',
      days: '2024-9-8 2024-9-8',
      why: 'a day without midnight',
    },
    {
      zone: 'Asia/Kolkata',
      first: '2024-03-04T18:30:00Z',
      last: '2024-03-05T18:29:59Z',
      days: '2024-3-4 2024-3-6',
      why: 'a time in UTC belongs to its local day',
    },
  ])(
    'finds the days before $first and after $last in $zone: $why',
    ({ zone, first, last, days }) => {
      vi.stubEnv('TZ', zone);
      const range = { pastDate: first, futureDate: last };
      expect(`${dayBeyond(range, 'past')} ${dayBeyond(range, 'future')}`).toBe(days);
    },
  );
});

describe('calendarRows', () => {
  const events = (type: string, ...dates: string[]) =>
    dates.map((date) => new CalendarEventData({ date, data: { event_type: type } }));

  it('marks the first event of each month and of each day', () => {
    const dates = ['2023-05-01', '2024-04-30', '2024-05-01', '2024-05-01', '2024-05-03'];
    const marks = calendarRows(events('other', ...dates), 'all').map(
      ({ startsMonth, startsDay }) => (startsMonth ? 'month ' : '') + (startsDay ? 'day' : ''),
    );
    expect(marks).toEqual(['month day', 'month day', 'month day', '', 'day']);
  });

  it('keeps an event without a date in its place', () => {
    const [first, second, third] = events('other', '2024-05-01', '2024-05-02', '2024-05-02');
    const dateless = [first, new CalendarEventData({ ...second, date: null }), third];
    const days = calendarRows(dateless, 'all').map(({ startsMonth, startsDay }) =>
      [startsMonth, startsDay].join(),
    );
    expect(days).toEqual(['true,true', 'false,false', 'false,true']);
  });

  it.each<{ tab: EventTab; cards: (string | undefined)[] }>([
    { tab: 'all', cards: ['exams', 'other', undefined] },
    { tab: 'holidays', cards: [undefined, undefined, undefined] },
    { tab: 'exams', cards: ['exams', 'exams', 'exams'] },
    { tab: 'fees', cards: ['fees', 'fees', 'fees'] },
  ])('chooses the type of each card on the tab "$tab"', ({ tab, cards }) => {
    const kinds = ['exams', 'other', 'unknown'].flatMap((kind) => events(kind, '2024-05-01'));
    expect(calendarRows(kinds, tab).map(({ card }) => card)).toEqual(cards);
  });
});

describe('timeText', () => {
  it.each([
    { event_type: 'exams', end_date: '2024-05-01T15:00:00', text: '09:30AM - 03:00PM' },
    { event_type: 'exams', end_date: null, text: '09:30AM' },
    { event_type: 'other', event_origin: 'Placement Event', text: '' },
    { event_type: 'holidays', text: '' },
  ])('is "$text" for $event_type until $end_date', ({ text, ...data }) => {
    const event = { date: '2024-05-01', data: { start_date: '2024-05-01T09:30:00', ...data } };
    expect(calendarRows([new CalendarEventData(event)], 'all').map(timeText)).toEqual([text]);
  });

  it('uses the words for AM and PM of the current language', async () => {
    await useDateLocale('ar');
    onTestFinished(() => useDateLocale('en'));
    const data = {
      event_type: 'exams',
      start_date: '2024-05-01T09:30:00',
      end_date: '2024-05-01T13:00:00',
    };
    const [row] = calendarRows([new CalendarEventData({ date: '2024-05-01', data })], 'all');
    expect(timeText(row)).toBe('09:30 ص - 01:00 م');
  });
});
