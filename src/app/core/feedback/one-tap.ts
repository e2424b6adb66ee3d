const LONGEST = 2000;
let timer: ReturnType<typeof setTimeout> | undefined;
let releasedAt = 0;

/**
 * One tap, one step: while a page or a dialog comes in, further taps do nothing. They were meant for
 * what stood there before, and would hit what comes up below the finger.
 */
export function holdTaps(): void {
  document.body.classList.add('taps-held');
  clearTimeout(timer);
  timer = setTimeout(releaseTaps, LONGEST);
}

export function releaseTaps(): void {
  if (!timer) return;
  document.body.classList.remove('taps-held');
  clearTimeout(timer);
  timer = undefined;
  releasedAt = performance.now();
}

/** A busy phone hears of a tap late: what counts is when the finger was there. */
export const wasHeld = ({ timeStamp }: Event): boolean => timeStamp < releasedAt;
