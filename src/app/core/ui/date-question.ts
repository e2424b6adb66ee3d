/**
 * What the user chooses. The value is a text in local time: YYYY-MM-DD for a date, HH:mm for a time,
 * YYYY-MM-DDTHH:mm for both, and YYYY-MM-DD/YYYY-MM-DD for a range.
 */
export type DateKind = 'date' | 'time' | 'date-time' | 'range';

export interface DateQuestion {
  kind?: DateKind;
  /** The current value. Without it, the picker starts with today and the current time. */
  value?: string;
  earliest?: string;
  latest?: string;
  /** Highest number of days between the first and the last day of a range. */
  longest?: number;
  /** A text, or its key. */
  title?: string;
  /** Text of the button that confirms the choice, or its key. For a date, it can be left out: then a tap is enough. */
  confirm?: string;
  /** Shows a button that clears the value. */
  optional?: boolean;
  /** The calendar's writing direction, if it isn't the same as the page's. */
  dir?: string;
}
