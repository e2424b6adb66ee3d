import dayjs, { ConfigType, Dayjs } from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat';
import calendar from 'dayjs/plugin/calendar';
import relativeTime from 'dayjs/plugin/relativeTime';

// `preParsePostFormat` stays out: it would write native digits, which neither screens nor servers want.
[advancedFormat, calendar, relativeTime].forEach((plugin) => dayjs.extend(plugin));

/** Languages with names of days and months of their own; all others read dates in English. */
const locales: Record<string, () => Promise<unknown>> = {
  ar: () => import('./arabic'),
  hi: () => import('dayjs/locale/hi'),
  my: () => import('dayjs/locale/my'),
};

/** `Language` calls it: from then on every date is written in that language. */
export async function useDateLocale(language: string): Promise<void> {
  await locales[language]?.();
  dayjs.locale(language in locales ? language : 'en');
}

/** A calendar day as servers want it: YYYY-MM-DD. */
export const dayText = (date: ConfigType): string => dayjs(date).format('YYYY-MM-DD');

/** Whether it can be written as a date: for the library, only null is no date, and nothing at all is now. */
export const isDate = (value: ConfigType): boolean => dayjs(value || null).isValid();

/**
 * The date library with its plug-ins. It reads "2026-03-29" as that day here, where `new Date` may
 * show the day before. Write `YYYY`: it takes a lone `Y` for a time zone.
 */
export { dayjs, type ConfigType, type Dayjs };
