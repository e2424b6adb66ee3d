import { inject, injectAsync, Service } from '@angular/core';
import { Texts } from '../texts/texts.service';
import type { DateQuestion } from './date-question';

/**
 * Asks for a day, a time or a range above the page. Fields are better off with `<date-field>`.
 * `const range = await this.dates.pick({ kind: 'range', latest: dayText(today()), longest: 365 })`
 */
@Service()
export class DatePicker {
  private readonly texts = inject(Texts);
  // A page with a date on it shall not wait for the calendar.
  private readonly modals = injectAsync(() => import('../feedback/modals').then((m) => m.Modals));

  /**
   * Who cancels or leaves the page answers `undefined`, and so does a second tap while the picker
   * is on its way; who wants none answers an empty text.
   */
  async pick(question: DateQuestion): Promise<string | undefined> {
    const [modals, { DateSheet }] = await Promise.all([this.modals(), import('./date-sheet')]);
    return modals.ask(DateSheet, { question }, { name: this.texts.get('calendar.date') });
  }
}
