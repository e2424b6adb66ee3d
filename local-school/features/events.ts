/*
 * Answers calendar requests with a window of days around a date, or around today if none is given.
 * The requested day becomes an offset from today, the offsets of both ends become texts again, and
 * the entries are filtered by these and by type.
 */
import { listFor, type Feature } from '../feature.ts';
import { calendarFor } from '../records/calendar.ts';
import { daysFromNow, dayText } from '../records/samples.ts';

const DAYS_PER_REPLY = 30;

/** The number of days from today to a day. The app writes days without zeros: "2024-3-5". */
function offsetOf(day: string): number {
  const [year, month, date] = day.split('-').map(Number);
  const today = daysFromNow(0);
  // Taking both days at midnight UTC keeps their distance in whole days, even when the clocks
  // change in between.
  const utc = Date.UTC(today.getFullYear(), today.getMonth(), today.getDate());
  return Math.round((Date.UTC(year, month - 1, date) - utc) / 86_400_000);
}

/** The school calendar. Each reply covers 30 days. */
export const feature: Feature = ({ members }) => {
  members.get('/api/events', (c) => {
    const { event_type = 'all', search, date } = c.req.query();
    const offset = date ? offsetOf(date) : 0;
    // From today, `past` covers the offsets -29 to 0 and other searches 0 to 29, both ends
    // included.
    const first = search === 'past' ? offset - DAYS_PER_REPLY + 1 : offset;
    const [start_date, last_date] = [first, first + DAYS_PER_REPLY - 1].map((day) =>
      dayText(daysFromNow(day)),
    );
    const events = calendarFor(c.var.school, c.var.studentId).filter(
      ({ date, data }) =>
        date >= start_date &&
        date <= last_date &&
        (event_type === 'all' || data.event_type === event_type),
    );
    return c.json({
      success: true,
      event_type,
      start_date,
      last_date,
      events: listFor(c.var.school, events),
    });
  });
};
