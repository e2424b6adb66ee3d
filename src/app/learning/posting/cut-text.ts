/** What the learning service takes, counted as JavaScript counts. */
export const LONGEST = 1000;

/** The beginning of a text, as much as may be sent; an emoji on the border, which counts as two, goes whole. */
export const cutText = (text: string): string =>
  text.slice(0, LONGEST).replace(/[\uD800-\uDBFF]$/, '');
