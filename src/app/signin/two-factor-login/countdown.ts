/** Whole seconds left of a time that began at a moment; 0 once it is over. */
export const secondsUntil = (start: number, seconds: number, now: number): number =>
  Math.max(0, seconds - Math.floor((now - start) / 1000));

/** 299 seconds read "04:59". */
export const clockText = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
