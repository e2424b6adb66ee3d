/** How many of the `seconds` since `start` are left. 0 when they are over. */
export const secondsLeft = (start: number, seconds: number, now: number): number =>
  Math.max(0, seconds - Math.floor((now - start) / 1000));

/** `clockText(299)` is "04:59". */
export const clockText = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
