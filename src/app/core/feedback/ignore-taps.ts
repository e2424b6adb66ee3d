const MAX_TIME = 2000;
let timer: ReturnType<typeof setTimeout> | undefined;
let acceptedSince = 0;

/**
 * Ignores all taps until `acceptTaps()`, or for two seconds at most. The app calls it when a page or a
 * dialog starts to open. Further taps are meant for the page before, but would hit the new one.
 */
export function ignoreTaps(): void {
  document.body.classList.add('taps-ignored');
  clearTimeout(timer);
  timer = setTimeout(acceptTaps, MAX_TIME);
}

export function acceptTaps(): void {
  if (!timer) return;
  document.body.classList.remove('taps-ignored');
  clearTimeout(timer);
  timer = undefined;
  acceptedSince = performance.now();
}

/**
 * Whether the user tapped while taps were ignored. A busy phone delivers a click late, so the event's own
 * time counts.
 */
export const isTooEarly = ({ timeStamp }: Event): boolean => timeStamp < acceptedSince;
