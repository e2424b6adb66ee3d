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
