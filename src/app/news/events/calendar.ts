import { dayjs, isDate } from '../../core/dates/dates';
import { Model } from '../../core/models/model';

export type EventType = 'exams' | 'other' | 'holidays' | 'fees';

export class CalendarEventData extends Model {
  declare date?: string | null;
  declare data: {
    title: string;
    subjectName?: string;
    startDate: string;
    endDate: string;
    eventType: EventType;
    eventOrigin?: string;
    dueDate?: string;
    /** HTML. */
    description?: string;
  };
}

export type EventTab = 'all' | 'fees' | 'exams' | 'holidays';

/** The first and the last day that a tab has loaded, in the server's format. */
export interface EventDateRange {
  pastDate: string;
  futureDate: string;
}

/** The day before or after the loaded days. The server expects this format, with ASCII digits: 2024-3-5. */
export function dayBeyond(range: EventDateRange, side: 'past' | 'future'): string {
  const day =
    side === 'past'
      ? dayjs(range.pastDate).subtract(1, 'day')
      : dayjs(range.futureDate).add(1, 'day');
  return day.locale('en').format('YYYY-M-D');
}

export interface CalendarRow {
  event: CalendarEventData;
  /** The type of the card. Undefined if the tab doesn't know the type of the event. */
  card?: EventType;
  startsMonth: boolean;
  startsDay: boolean;
}

/** Decides which events show the month above them and the day beside them: the first of each month and day. */
export function calendarRows(events: CalendarEventData[], tab: EventTab): CalendarRow[] {
  let previousDate: string | undefined;
  return events.map((event) => {
    // An event without a date belongs to the same day as the previous event.
    const date = event.date ?? previousDate;
    const row = {
      event,
      card: cardOf(event.data.eventType, tab),
      startsMonth: !!date && !(previousDate && dayjs(date).isSame(previousDate, 'month')),
      startsDay: date !== previousDate,
    };
    previousDate = date;
    return row;
  });
}

const KINDS: EventType[] = ['exams', 'other', 'holidays', 'fees'];

function cardOf(type: EventType, tab: EventTab): EventType | undefined {
  if (tab === 'exams' || tab === 'fees') return tab;
  return KINDS.includes(type) && (tab === 'all' || type === tab) ? type : undefined;
}

/** The start and the end: "09:30AM - 11:00AM". Other languages have a space before their word for AM or PM. */
export function timeText({ card, event: { data } }: CalendarRow): string {
  const hasTime = card === 'exams' || (card === 'other' && data.eventOrigin !== 'Placement Event');
  const pattern = dayjs.locale() === 'en' ? 'hh:mmA' : 'hh:mm A';
  return [data.startDate, data.endDate]
    .filter((date) => hasTime && isDate(date))
    .map((date) => dayjs(date).format(pattern))
    .join(' - ');
}
