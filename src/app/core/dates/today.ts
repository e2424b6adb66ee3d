import { signal } from '@angular/core';

const readCalendar = () => new Date().toDateString();
const day = signal(readCalendar());
const opening = signal(Date.now());

const look = () => day.set(readCalendar());
setInterval(look, 60_000);
const open = () => {
  opening.set(Date.now());
  // Phones keep an app open for days, but its timers sleep with it.
  look();
};
document.addEventListener('visibilitychange', open);
// Caught on its way down, as this event does not rise.
document.addEventListener('ionViewWillEnter', open, true);

/** Changes with the day, for what stays open over midnight. */
export const today = day.asReadonly();

/** When the user last came to a page, or back to the app: what was "2 hours ago" may be five by now. */
export const lastOpening = opening.asReadonly();
