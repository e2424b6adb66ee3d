/** A time relative to today, so that the sample data is always recent. */
export function daysFromNow(days: number, time = '09:00'): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  const [hours, minutes] = time.split(':').map(Number);
  date.setHours(hours, minutes, 0, 0);
  return date;
}

/** A calendar day as the server writes it: YYYY-MM-DD. */
export function dayText(date: Date): string {
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** A date and time as the server stores it: "2026-10-05 09:00:00". */
export const timeText = (date: Date): string =>
  `${dayText(date)} ${date.toTimeString().slice(0, 8)}`;

/** Returns a number from 0 to 1 that looks random, but is always the same for the same arguments. */
export function chance(...numbers: number[]): number {
  let mix = 0x9e3779b9;
  for (const number of numbers) {
    mix = Math.imul(mix ^ number, 0x85ebca6b);
    mix ^= mix >>> 13;
  }
  return (Math.imul(mix, 0xc2b2ae35) >>> 8) / 2 ** 24;
}
