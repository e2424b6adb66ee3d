import { inject, Pipe, PipeTransform } from '@angular/core';
import { Language } from '../texts/language';
import { ConfigType, Dayjs, dayjs, isDate } from './dates';
import { lastOpening, today } from './today';

/**
 * Makes the function of a date pipe. It formats a date again only when an argument, the language, the day
 * or `dependency` changes, because Angular calls such a pipe at every change detection.
 */
function dateWriter<Options extends unknown[]>(
  write: (date: Dayjs, ...options: Options) => string,
  dependency: () => unknown = () => undefined,
): (date: ConfigType, ...options: Options) => string {
  const language = inject(Language).currentLangLocale;
  let lastInputs: unknown[] = [];
  let text = '';
  return (date, ...options) => {
    const inputs = [language(), today(), dependency(), date, ...options];
    if (inputs.some((input, index) => input !== lastInputs[index])) {
      lastInputs = inputs;
      text = isDate(date) ? write(dayjs(date), ...options) : '';
    }
    return text;
  };
}

/** Arabic puts the day before the month, has its own comma, and needs a space before "am" and "pm". */
const arabicPattern = (pattern: string) =>
  pattern
    .replace(/MMMM (DD?),/, '$1 MMMM')
    .replace(',', '،')
    .replace(/mma/, 'mm a');

/** Writes a date in the user's language: `{{ news.createdAt | customDateFormat: 'D MMMM YYYY, h:mm a' }}`. */
@Pipe({ name: 'customDateFormat', pure: false })
export class CustomDateFormatPipe implements PipeTransform {
  readonly transform = dateWriter((date, pattern: string) =>
    date.format(date.locale() === 'ar' ? arabicPattern(pattern) : pattern),
  );
}

/**
 * Writes how long ago something was: `{{ news.createdAt | customTimeAgo }}` is "5 minutes ago". With
 * `customTimeAgo: true`, it is "5 minutes".
 */
@Pipe({ name: 'customTimeAgo', pure: false })
export class CustomTimeAgoPipe implements PipeTransform {
  readonly transform = dateWriter(
    (date, withoutSuffix?: boolean) => date.fromNow(withoutSuffix),
    lastOpening,
  );
}

/**
 * Writes a time as people say it: `{{ notification.createdAt | calendarDate }}` is "Today at 2:30 PM" or
 * "Last Monday at 9:00 AM". Times more than a week away are written as a date.
 */
@Pipe({ name: 'calendarDate', pure: false })
export class CalendarDatePipe implements PipeTransform {
  readonly transform = dateWriter((date) => date.calendar());
}
