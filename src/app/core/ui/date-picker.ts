import { injectAsync, Service } from '@angular/core';

/**
 * What is chosen, and how it is written: days as YYYY-MM-DD, times as HH:mm, both as
 * YYYY-MM-DDTHH:mm, a range as its two days with "/" between. All are the phone's own, without a zone.
 */
export type DateKind = 'date' | 'time' | 'date-time' | 'range';

export interface DateQuestion {
  kind?: DateKind;
  /** What is chosen so far; without it, the picker stands at today and now. */
  value?: string;
  earliest?: string;
  latest?: string;
  /** How many days the last day of a range may lie after its first. */
  longest?: number;
  /** A text, or its key. */
  title?: string;
  /** The word on the button that ends the choice, or its key. Without it, a tap on a day is enough. */
  confirm?: string;
  /** Offers to leave it empty. */
  optional?: boolean;
  /** The calendar follows the page, or this. */
  dir?: string;
}

/**
 * Asks for a day, a time or a range above the page. Fields are better off with `<date-field>`.
 * `const range = await this.dates.pick({ kind: 'range', latest: dayText(today()), longest: 365 })`
 */
@Service()
export class DatePicker {
  private readonly sheets = injectAsync(() => import('./date-sheet').then((m) => m.DateSheets));

  private asking = false;

  /**
   * Who cancels or leaves the page answers `undefined`, and so does a second tap while the picker
   * is on its way; who wants none answers an empty text.
   */
  async pick(question: DateQuestion): Promise<string | undefined> {
    if (this.asking) return undefined;
    this.asking = true;
    try {
      return await (await this.sheets()).ask(question);
    } finally {
      this.asking = false;
    }
  }
}
