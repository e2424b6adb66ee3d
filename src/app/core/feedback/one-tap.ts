const MAX_TIME = 2000;
let timer: ReturnType<typeof setTimeout> | undefined;
let acceptedSince = 0;

/**
 * Ignores all taps until `releaseTaps()`, or for two seconds at most. The app calls it when a page or a
 * dialog starts to open. Further taps are meant for the page before, but would hit the new one.
 */
export function holdTaps(): void {
  document.body.classList.add('taps-held');
  clearTimeout(timer);
  timer = setTimeout(releaseTaps, MAX_TIME);
}

export function releaseTaps(): void {
  if (!timer) return;
  document.body.classList.remove('taps-held');
  clearTimeout(timer);
  timer = undefined;
  acceptedSince = performance.now();
}

/**
 * Whether the user tapped while taps were ignored. A busy phone delivers a click late, so the event's own
 * time counts.
 */
export const wasHeld = ({ timeStamp }: Event): boolean => timeStamp < acceptedSince;
