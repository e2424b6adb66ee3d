import { inject, injectAsync, Service } from '@angular/core';
import { Texts } from '../texts/texts.service';
import type { DateQuestion } from './date-question';

/**
 * Lets the user choose a day, a time or a range in a dialog, for example after a tap on a button. For a field,
 * use `<date-field>` instead.
 * `const range = await this.dates.pick({ kind: 'range', latest: dayText(today()), longest: 365 })`
 */
@Service()
export class DatePicker {
  private readonly texts = inject(Texts);
  // Loaded at the first use, so that pages with a date field open quickly.
  private readonly modals = injectAsync(() => import('../feedback/modals').then((m) => m.Modals));

  /**
   * Returns undefined if the user cancels or leaves the page, and if a picker is already opening. Returns an
   * empty text if the user clears the date.
   */
  async pick(question: DateQuestion): Promise<string | undefined> {
    const [modals, { DateSheet }] = await Promise.all([this.modals(), import('./date-sheet')]);
    return modals.ask(DateSheet, { question }, { name: this.texts.get('calendar.date') });
  }
}
