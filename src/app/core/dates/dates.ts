import dayjs, { ConfigType, Dayjs, PluginFunc } from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat';
import calendar from 'dayjs/plugin/calendar';
import relativeTime from 'dayjs/plugin/relativeTime';

/** iPhones can't read a space before the time zone: "2026-03-29 10:00:00 +0530" or "2026-03-29 10:00:00 UTC". */
const withoutSpace = (text: string) =>
  text.replace(
    /^(\d{4}-\S+ \S+) (UTC|[+-]\d+)$/,
    (_, time: string, zone: string) => time + zone.replace('UTC', 'Z'),
  );

/** Lets the library read the dates of all servers. */
const serverDates: PluginFunc = (_, { prototype }) => {
  const parser = prototype as Dayjs & { parse(config: { date: unknown }): void };
  const { parse } = parser;
  parser.parse = function (config) {
    if (typeof config.date === 'string') config.date = withoutSpace(config.date);
    parse.call(this, config);
  };
};

// Leave out `preParsePostFormat`: it writes Arabic or Hindi digits, which servers don't understand.
[advancedFormat, calendar, relativeTime, serverDates].forEach((plugin) => dayjs.extend(plugin));

/** The languages for dates besides English. In all others, dates are in English too. */
const locales: Record<string, () => Promise<unknown>> = {
  ar: () => import('./arabic'),
  hi: () => import('dayjs/locale/hi'),
  my: () => import('dayjs/locale/my'),
};

/** Sets the language of all dates. Only `Language` calls it. */
export async function useDateLocale(language: string): Promise<void> {
  await locales[language]?.();
  dayjs.locale(language in locales ? language : 'en');
}

/** A day as servers expect it: `dayText(today())` is "2026-03-29". */
export const dayText = (date: ConfigType): string => dayjs(date).format('YYYY-MM-DD');

/** Whether the value is a date. The library itself takes a missing value for the current time. */
export const isDate = (value: ConfigType): boolean => dayjs(value || null).isValid();

/**
 * The date library with its plug-ins: `dayjs(exam.startTime).add(1, 'day')`. It reads "2026-03-29" as a local
 * day. `new Date` reads it as UTC, which is the day before in America. In a format, write the year as
 * `YYYY`: for `Y`, the library writes the time zone.
 */
export { dayjs, type ConfigType, type Dayjs };
