import dayjs from 'dayjs';
import arabic from 'dayjs/locale/ar';

const digits = 'ar-u-nu-latn';
const units = { m: 'minute', h: 'hour', d: 'day', M: 'month', y: 'year' } as const;

/** In Arabic, "minute" has different forms after 1, 2, 3 and 11. The browser knows them. */
function timeAgo(count: number, withoutSuffix: boolean, key: string, future: boolean): string {
  const unit = units[key[0] as keyof typeof units];
  const exact = key.length === 1 ? 1 : count;
  return withoutSuffix
    ? new Intl.NumberFormat(digits, { style: 'unit', unit, unitDisplay: 'long' }).format(exact)
    : new Intl.RelativeTimeFormat(digits).format(future ? exact : -exact, unit);
}

const monday = (day: string) => day.replace('إثنين', 'اثنين');

// The library's own Arabic texts have faults: 12:30 is in the morning, there is only one plural form, and
// the calendar texts are missing.
const locale = {
  ...arabic,
  // The app's other texts write Monday without a hamza.
  weekdays: arabic.weekdays?.map(monday),
  weekdaysShort: arabic.weekdaysShort?.map(monday),
  meridiem: (hour: number) => (hour < 12 ? 'ص' : 'م'),
  relativeTime: {
    past: '%s',
    future: '%s',
    s: (_: number, withoutSuffix: boolean, __: string, future: boolean) =>
      withoutSuffix ? 'لحظات' : future ? 'خلال لحظات' : 'قبل لحظات',
    ...Object.fromEntries(
      Object.keys(units).flatMap((key) => [key, key + key].map((form) => [form, timeAgo])),
    ),
  },
  calendar: {
    lastWeek: 'dddd [الساعة] h:mm A',
    lastDay: '[أمس الساعة] h:mm A',
    sameDay: '[اليوم الساعة] h:mm A',
    nextDay: '[غدًا الساعة] h:mm A',
    nextWeek: 'dddd [الساعة] h:mm A',
    sameElse: 'D/M/YYYY',
  },
};
dayjs.locale(locale as unknown as ILocale, undefined, true);
