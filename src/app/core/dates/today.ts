import { signal } from '@angular/core';

const readCalendar = () => new Date().toDateString();
const day = signal(readCalendar());
const look = () => day.set(readCalendar());
setInterval(look, 60_000);
// Phones keep an app open for days, but its timers sleep with it.
document.addEventListener('visibilitychange', look);

/** Changes with the day, for what stays open over midnight. */
export const today = day.asReadonly();
