import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Language } from '../texts/language';
import { CalendarDatePipe, CustomDateFormatPipe, CustomTimeAgoPipe } from './date-pipes';
import { dayjs, dayText, useDateLocale } from './dates';

const currentLangLocale = signal('en');

@Component({
  imports: [CalendarDatePipe, CustomDateFormatPipe, CustomTimeAgoPipe],
  template: `
    <p>{{ date() | customDateFormat: 'dddd D MMMM YYYY, hh:mm a' }}</p>
    <p>{{ date() | customTimeAgo }}</p>
    <p>{{ date() | customTimeAgo: true }}</p>
    <p>{{ date() | calendarDate }}</p>
  `,
})
class Page {
  readonly date = signal<string | null>('2026-03-29T12:05:00');
}

function openPage() {
  TestBed.configureTestingModule({
    providers: [{ provide: Language, useValue: { currentLangLocale } }],
  });
  const fixture = TestBed.createComponent(Page);
  const texts = async () => {
    await fixture.whenStable();
    const page = fixture.nativeElement as HTMLElement;
    return [...page.querySelectorAll('p')].map((line) => line.textContent);
  };
  return { page: fixture.componentInstance, texts };
}

async function setLanguage(language: string) {
  await useDateLocale(language);
  currentLangLocale.set(language);
}

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-29T12:45:00'), toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

test('writes dates again when the language changes, always with ASCII digits', async () => {
  const { texts } = openPage();
  const languages = {
    en: ['Sunday 29 March 2026, 12:05 pm', '40 minutes ago', '40 minutes', 'Today at 12:05 PM'],
    ar: ['الأحد 29 مارس 2026، 12:05 م', 'قبل 40 دقيقة', '40 دقيقة', 'اليوم الساعة 12:05 م'],
    hi: ['रविवार 29 मार्च 2026, 12:05 pm', '40 मिनट पहले', '40 मिनट', 'Today at 12:05 PM'],
    my: ['တနင်္ဂနွေ 29 မတ် 2026, 12:05 pm', 'လွန်ခဲ့သော 40 မိနစ် က', '40 မိနစ်', 'Today at 12:05 PM'],
    'no such language': [
      'Sunday 29 March 2026, 12:05 pm',
      '40 minutes ago',
      '40 minutes',
      'Today at 12:05 PM',
    ],
  };
  for (const [language, expected] of Object.entries(languages)) {
    await setLanguage(language);
    expect(await texts()).toEqual(expected);
  }
});

test.each([
  ['2026-03-29T12:44:30', 'قبل لحظات', 'لحظات'],
  ['2026-03-29T12:44:00', 'قبل دقيقة واحدة', 'دقيقة'],
  ['2026-03-29T12:43:00', 'قبل دقيقتين', 'دقيقتان'],
  ['2026-03-26T12:45:00', 'قبل 3 أيام', '3 أيام'],
  ['2026-03-18T12:45:00', 'قبل 11 يومًا', '11 يومًا'],
  ['2026-04-01T12:45:00', 'خلال 3 أيام', '3 أيام'],
])('writes the time since %s in the right Arabic form', async (date, ago, withoutSuffix) => {
  await setLanguage('ar');
  const { page, texts } = openPage();
  page.date.set(date);
  expect((await texts()).slice(1, 3)).toEqual([ago, withoutSuffix]);
});

test('writes "yesterday" when the user returns to the app the next day', async () => {
  await setLanguage('en');
  const { texts } = openPage();
  await texts();
  vi.setSystemTime(new Date('2026-03-30T07:00:00'));
  document.dispatchEvent(new Event('visibilitychange'));
  expect((await texts())[3]).toBe('Yesterday at 12:05 PM');
});

test('updates "… ago" when the user returns to the page or to the app', async () => {
  await setLanguage('en');
  const { texts } = openPage();
  await texts();
  vi.setSystemTime(new Date('2026-03-29T14:05:00'));
  document.body.dispatchEvent(new Event('ionViewWillEnter'));
  expect((await texts())[1]).toBe('2 hours ago');
  vi.setSystemTime(new Date('2026-03-29T17:05:00'));
  document.dispatchEvent(new Event('visibilitychange'));
  expect((await texts())[1]).toBe('5 hours ago');
});

test.each([null, 'soon'])('writes nothing for %s, which is no date', async (date) => {
  const { page, texts } = openPage();
  page.date.set(date);
  expect(await texts()).toEqual(['', '', '', '']);
});

test.each([
  ['2026-03-29 10:00:00 +0530', '2026-03-29T04:30:00.000Z'],
  ['2026-03-29 10:00:00 UTC', '2026-03-29T10:00:00.000Z'],
])('reads %s on iPhones, too', (text, moment) => {
  // Like the one of iPhones, this `Date` can't read a space before the time zone.
  class IPhoneDate extends Date {
    constructor(value: string | number) {
      super(/ .* /.test(String(value)) ? NaN : value);
    }
  }
  vi.stubGlobal('Date', IPhoneDate);
  expect(dayjs(text).toISOString()).toBe(moment);
  vi.unstubAllGlobals();
});

test.each(['America/Los_Angeles', 'Pacific/Auckland'])(
  'keeps the day of a date without a time in %s',
  async (zone) => {
    vi.stubEnv('TZ', zone);
    await setLanguage('ar');
    const { page, texts } = openPage();
    page.date.set('2026-03-29');
    expect((await texts())[0]).toContain('الأحد 29 مارس');
    expect(dayText('2026-03-29')).toBe('2026-03-29');
    vi.unstubAllEnvs();
  },
);
