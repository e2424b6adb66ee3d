const LONGEST = 2000;
/** The second tap of a double tap comes sooner. */
const A_MOMENT = 400;
let timer: ReturnType<typeof setTimeout> | undefined;
let isMomentary = false;
let releasedAt = 0;

/**
 * One tap, one step: while a page or a dialog comes in, further taps do nothing. They were meant for
 * what stood there before, and would hit what comes up below the finger.
 */
export const holdTaps = (): void => hold(LONGEST);

/** The same where something has closed, or unfolds at once. */
export function holdTapsForAMoment(): void {
  if (!timer) hold(A_MOMENT);
}

function hold(longest: number): void {
  document.body.classList.add('taps-held');
  clearTimeout(timer);
  timer = setTimeout(releaseTaps, longest);
  isMomentary = longest === A_MOMENT;
}

export function releaseTaps(): void {
  if (!timer) return;
  document.body.classList.remove('taps-held');
  clearTimeout(timer);
  timer = undefined;
  releasedAt = performance.now();
}

/** A page or a dialog is coming in. */
export const isChanging = (): boolean => timer !== undefined && !isMomentary;

/** A busy phone hears of a tap late: what counts is when the finger was there. */
export const wasHeld = ({ timeStamp }: Event): boolean => timeStamp < releasedAt;
