import { inject, Pipe, PipeTransform } from '@angular/core';
import { Language } from '../texts/language';
import { ConfigType, Dayjs, dayjs, isDate } from './dates';
import { lastOpening, today } from './today';

/**
 * Writes a date anew when an argument, the language or the day changes, and not at every refresh.
 * `moment` is what else makes a text old.
 */
function dateWriter<Options extends unknown[]>(
  write: (date: Dayjs, ...options: Options) => string,
  moment: () => unknown = () => undefined,
): (date: ConfigType, ...options: Options) => string {
  const language = inject(Language).currentLangLocale;
  let written: unknown[] = [];
  let text = '';
  return (date, ...options) => {
    const inputs = [language(), today(), moment(), date, ...options];
    if (inputs.some((input, index) => input !== written[index])) {
      written = inputs;
      text = isDate(date) ? write(dayjs(date), ...options) : '';
    }
    return text;
  };
}

/** The day comes first, the comma has a form of its own, and no half of the day sticks to its hour. */
const arabicPattern = (pattern: string) =>
  pattern
    .replace(/MMMM (DD?),/, '$1 MMMM')
    .replace(',', '،')
    .replace(/mma/, 'mm a');

/** `{{ news.createdAt | customDateFormat: 'D MMMM YYYY, h:mm a' }}` */
@Pipe({ name: 'customDateFormat', pure: false })
export class CustomDateFormatPipe implements PipeTransform {
  readonly transform = dateWriter((date, pattern: string) =>
    date.format(date.locale() === 'ar' ? arabicPattern(pattern) : pattern),
  );
}

/** "5 minutes ago"; with `true`, "5 minutes". */
@Pipe({ name: 'customTimeAgo', pure: false })
export class CustomTimeAgoPipe implements PipeTransform {
  readonly transform = dateWriter((date, bare?: boolean) => date.fromNow(bare), lastOpening);
}

/** "Today at 2:30 PM", "Last Monday at 9:00 AM", and the bare date beyond a week. */
@Pipe({ name: 'calendarDate', pure: false })
export class CalendarDatePipe implements PipeTransform {
  readonly transform = dateWriter((date) => date.calendar());
}
