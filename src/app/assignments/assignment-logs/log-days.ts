import { AssignmentLog } from '../records';

export interface AssignmentLogDay {
  /** YYYY-MM-DD, as the server wrote it: the phone may live in another day. Empty where it gave none. */
  key: string;
  value: AssignmentLog[];
}

const dayOf = ({ created_at }: AssignmentLog) => created_at?.split('T')[0] ?? '';

/** Brings the entries of a day together, in the order in which the days first occur. */
export function gathered(logs: AssignmentLog[]): AssignmentLog[] {
  const days = logs.map(dayOf);
  return [...logs].sort((a, b) => days.indexOf(dayOf(a)) - days.indexOf(dayOf(b)));
}

/** Puts a heading above each run of entries of the same day. */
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
