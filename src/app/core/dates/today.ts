import { signal } from '@angular/core';

const readCalendar = () => new Date().toDateString();
const day = signal(readCalendar());
const opening = signal(Date.now());

const checkDay = () => day.set(readCalendar());
setInterval(checkDay, 60_000);
const onOpening = () => {
  opening.set(Date.now());
  // Phones keep an app in memory for days, but stop its timers in the background.
  checkDay();
};
document.addEventListener('visibilitychange', onOpening);
// This event doesn't bubble, so the document listens in the capture phase.
document.addEventListener('ionViewWillEnter', onOpening, true);

/** The current day, a signal: a page that reads `today()` is right after midnight too. */
export const today = day.asReadonly();

/** When the user last opened a page or returned to the app. Texts such as "2 hours ago" are updated then. */
export const lastOpening = opening.asReadonly();
