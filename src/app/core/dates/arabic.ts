import dayjs from 'dayjs';
import arabic from 'dayjs/locale/ar';

const digits = 'ar-u-nu-latn';
const units = { m: 'minute', h: 'hour', d: 'day', M: 'month', y: 'year' } as const;

/** One minute, two minutes, three and eleven minutes: Arabic has a form for each. */
function timeAgo(count: number, bare: boolean, key: string, future: boolean): string {
  const unit = units[key[0] as keyof typeof units];
  const exact = key.length === 1 ? 1 : count;
  return bare
    ? new Intl.NumberFormat(digits, { style: 'unit', unit, unitDisplay: 'long' }).format(exact)
    : new Intl.RelativeTimeFormat(digits).format(future ? exact : -exact, unit);
}

const monday = (day: string) => day.replace('إثنين', 'اثنين');

// The library's own Arabic calls half past noon morning, has one plural form and no calendar texts.
const locale = {
  ...arabic,
  // As everywhere else in the app, without a hamza.
  weekdays: arabic.weekdays?.map(monday),
  weekdaysShort: arabic.weekdaysShort?.map(monday),
  meridiem: (hour: number) => (hour < 12 ? 'ص' : 'م'),
  relativeTime: {
    past: '%s',
    future: '%s',
    s: (_: number, bare: boolean, __: string, future: boolean) =>
      bare ? 'لحظات' : future ? 'خلال لحظات' : 'قبل لحظات',
    ...Object.fromEntries(
      Object.keys(units).flatMap((key) => [key, key + key].map((one) => [one, timeAgo])),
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
