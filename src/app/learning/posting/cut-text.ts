/** The longest text that the learning service accepts, as a `length` in JavaScript. */
export const MAX_LENGTH = 1000;

/** Cuts a text to the longest length. An emoji counts as two characters and is never cut in half. */
export const cutText = (text: string): string =>
  text.slice(0, MAX_LENGTH).replace(/[\uD800-\uDBFF]$/, '');
