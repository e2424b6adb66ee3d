import { dayText, isDate } from '../../core/dates/dates';
import { GateKind, GateRecord } from '../gate';

export type View = 'tableView' | 'graphView';

/** Narrows a report; what is empty does not. The days count only for a "custom" range. */
export interface ReportFilter {
  dateRange: '' | 'today' | 'week' | 'custom';
  startDate: string;
  endDate: string;
  /** For tables alone. */
  userName: string;
}
export const NO_FILTER: ReportFilter = { dateRange: '', startDate: '', endDate: '', userName: '' };

/** `gate_reports.columns` has their titles. */
export type Column = 'sNo' | 'userName' | 'dateTime' | 'batchOrDepartment' | 'visitee' | 'userType';
/** `moment` is what `dateTime` means, for sorting. */
export type Row = { sNo: number; moment?: string } & Partial<Record<Column, string | number>>;

export const columnsOf = (kind: GateKind): Column[] => [
  'sNo',
  'userName',
  'dateTime',
  kind === 'userVisit' ? 'visitee' : 'batchOrDepartment',
  'userType',
];

/** "2026-12-21" and "01:30 PM" as "2026-12-21 13:30": some schools write hours in halves of the day. */
function momentOf(date = '', time = ''): string {
  const [, hours, minutes, half] = /^(\d+):(\d+)\s*(.*)/.exec(time) ?? [];
  const hour = half ? (Number(hours) % 12) + (/^[pم]/i.test(half) ? 12 : 0) : hours;
  return `${isDate(date) ? dayText(date) : date} ${hour ?? ''}:${minutes ?? ''}`;
}

/** `deleted` stands for people whom the school has deleted since. */
export function rowOf(kind: GateKind, record: GateRecord, sNo: number, deleted: string): Row {
  const { date, timeIn, timeOut, employeeNumber } = record;
  const time = kind === 'gatePass' ? timeOut : timeIn;
  const dateTime = [date, time].filter(Boolean).join(' ');
  const moment = momentOf(date, time);
  const { userName, batchOrDepartment, userType } = record;
  if (kind !== 'userVisit')
    return {
      sNo,
      userName: record.userDeleted ? deleted : userName,
      dateTime,
      moment,
      batchOrDepartment,
      userType,
    };
  const visitee = [record.visitee, employeeNumber && `(${employeeNumber})`];
  return {
    sNo,
    userName: record.visitorDeleted ? deleted : record.visitorName,
    dateTime,
    moment,
    // Here it is the employee who has been deleted.
    visitee: record.userDeleted ? deleted : visitee.filter(Boolean).join(' '),
    userType: record.visitorType,
  };
}

/** A column by which rows are sorted; the first of several comes first. */
export interface Sorting {
  column: Column;
  descending?: boolean;
}

/** A tap on a column's title: from A to Z, then from Z to A, then as the server sent it. */
export function sortedBy(column: Column, sortings: Sorting[]): Sorting[] {
  const known = sortings.find((one) => one.column === column);
  if (!known) return [...sortings, { column }];
  return known.descending
    ? sortings.filter((one) => one !== known)
    : sortings.map((one) => (one === known ? { column, descending: true } : one));
}

export function sortRows(rows: Row[], sortings: Sorting[]): Row[] {
  const { compare } = new Intl.Collator(undefined, { numeric: true });
  const difference = (a: Row, b: Row) => {
    for (const { column, descending } of sortings) {
      const key = column === 'dateTime' ? 'moment' : column;
      const order = compare(String(a[key] ?? ''), String(b[key] ?? ''));
      if (order) return descending ? -order : order;
    }
    return 0;
  };
  return [...rows].sort(difference);
}
