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
    /** Markup. */
    description?: string;
  };
}

export type EventTab = 'all' | 'fees' | 'exams' | 'holidays';

/** The first and the last day that a tab has loaded, as the server writes them. */
export interface EventDateRange {
  pastDate: string;
  futureDate: string;
}

/** The day next to the loaded ones, as the server reads it: 2024-3-5, in digits that every language shares. */
export function dayBeyond(range: EventDateRange, side: 'past' | 'future'): string {
  const day =
    side === 'past'
      ? dayjs(range.pastDate).subtract(1, 'day')
      : dayjs(range.futureDate).add(1, 'day');
  return day.locale('en').format('YYYY-M-D');
}

export interface CalendarRow {
  event: CalendarEventData;
  /** Which kind of card it gets; none when a tab gets what it doesn't know. */
  card?: EventType;
  startsMonth: boolean;
  startsDay: boolean;
}

/** Months and days are named once, above and beside the first of their events. */
export function calendarRows(events: CalendarEventData[], tab: EventTab): CalendarRow[] {
  let before: string | undefined;
  return events.map((event) => {
    // One without a day of its own stands with those before it.
    const date = event.date ?? before;
    const row = {
      event,
      card: cardOf(event.data.eventType, tab),
      startsMonth: !!date && !(before && dayjs(date).isSame(before, 'month')),
      startsDay: date !== before,
    };
    before = date;
    return row;
  });
}

const KINDS: EventType[] = ['exams', 'other', 'holidays', 'fees'];

function cardOf(type: EventType, tab: EventTab): EventType | undefined {
  if (tab === 'exams' || tab === 'fees') return tab;
  return KINDS.includes(type) && (tab === 'all' || type === tab) ? type : undefined;
}

/** From when to when: "09:30AM - 11:00AM"; other languages keep their word for it apart. */
export function timeText({ card, event: { data } }: CalendarRow): string {
  const hasTime = card === 'exams' || (card === 'other' && data.eventOrigin !== 'Placement Event');
  const pattern = dayjs.locale() === 'en' ? 'hh:mmA' : 'hh:mm A';
  return [data.startDate, data.endDate]
    .filter((date) => hasTime && isDate(date))
    .map((date) => dayjs(date).format(pattern))
    .join(' - ');
}
