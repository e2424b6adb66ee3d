import { AssignmentLog } from '../records';

export interface AssignmentLogDay {
  /** YYYY-MM-DD in the server's time zone, which can differ from the phone's. Empty if there is no date. */
  key: string;
  value: AssignmentLog[];
}

const dayOf = ({ created_at }: AssignmentLog) => created_at?.split('T')[0] ?? '';

/** Puts the entries of a day next to each other. The days keep the order in which they first occur. */
export function sortedByDay(logs: AssignmentLog[]): AssignmentLog[] {
  const days = logs.map(dayOf);
  return [...logs].sort((a, b) => days.indexOf(dayOf(a)) - days.indexOf(dayOf(b)));
}

/** Groups neighbouring entries of the same day. */
export function groupLogData(logs: AssignmentLog[]): AssignmentLogDay[] {
  const days: AssignmentLogDay[] = [];
  for (const log of logs) {
    const key = dayOf(log);
    const last = days.at(-1);
    if (last?.key === key) last.value.push(log);
    else days.push({ key, value: [log] });
  }
  return days;
}
