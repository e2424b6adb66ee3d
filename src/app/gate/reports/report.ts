import { dayText, isDate } from '../../core/dates/dates';
import { Texts } from '../../core/texts/texts.service';
import { GateKind, GateRecord, typeText } from '../gate';

export type View = 'tableView' | 'graphView';

/** The filter of a report. Empty fields have no effect. The days are only used for the range "custom". */
export interface ReportFilter {
  dateRange: '' | 'today' | 'week' | 'custom';
  startDate: string;
  endDate: string;
  /** Only for tables. */
  userName: string;
}
export const NO_FILTER: ReportFilter = { dateRange: '', startDate: '', endDate: '', userName: '' };

/** The titles of the columns are the texts in `gate_reports.columns`. */
export type Column = 'sNo' | 'userName' | 'dateTime' | 'batchOrDepartment' | 'visitee' | 'userType';
/** `sortableTime` is `dateTime` in a format that can be sorted. */
export type Row = { sNo: number; sortableTime?: string } & Partial<Record<Column, string | number>>;

export const columnsOf = (kind: GateKind): Column[] => [
  'sNo',
  'userName',
  'dateTime',
  kind === 'userVisit' ? 'visitee' : 'batchOrDepartment',
  'userType',
];

/** Converts "2026-12-21" and "01:30 PM" to "2026-12-21 13:30", because some schools use the 12-hour clock. */
function sortableTimeOf(date = '', time = ''): string {
  const [, hours, minutes, amOrPm] = /^(\d+):(\d+)\s*(.*)/.exec(time) ?? [];
  const hour = amOrPm ? (Number(hours) % 12) + (/^[pم]/i.test(amOrPm) ? 12 : 0) : hours;
  return `${isDate(date) ? dayText(date) : date} ${hour ?? ''}:${minutes ?? ''}`;
}

export function rowOf(kind: GateKind, record: GateRecord, sNo: number, texts: Texts): Row {
  const deletedText = texts.get('gate_management.deleted_user');
  const { date, timeIn, timeOut, employeeNumber } = record;
  const time = kind === 'gatePass' ? timeOut : timeIn;
  const dateTime = [date, time].filter(Boolean).join(' ');
  const sortableTime = sortableTimeOf(date, time);
  const { userName, batchOrDepartment, userType } = record;
  if (kind !== 'userVisit')
    return {
      sNo,
      userName: record.userDeleted ? deletedText : userName,
      dateTime,
      sortableTime,
      batchOrDepartment,
      userType: typeText(texts, userType),
    };
  const visitee = [record.visitee, employeeNumber && `(${employeeNumber})`];
  return {
    sNo,
    userName: record.visitorDeleted ? deletedText : record.visitorName,
    dateTime,
    sortableTime,
    // In visits, the user is the employee whom the visitor wants to see.
    visitee: record.userDeleted ? deletedText : visitee.filter(Boolean).join(' '),
    userType: typeText(texts, record.visitorType),
  };
}

/** Sorts the rows by a column. If there are several sortings, the first one has priority. */
export interface Sorting {
  column: Column;
  descending?: boolean;
}

/**
 * For taps on a column title. The first tap sorts in ascending order, the second tap in descending order,
 * and the third tap removes the sorting.
 */
export function toggleSorting(column: Column, sortings: Sorting[]): Sorting[] {
  const current = sortings.find((sorting) => sorting.column === column);
  if (!current) return [...sortings, { column }];
  return current.descending
    ? sortings.filter((sorting) => sorting !== current)
    : sortings.map((sorting) => (sorting === current ? { column, descending: true } : sorting));
}

export function sortRows(rows: Row[], sortings: Sorting[]): Row[] {
  const { compare } = new Intl.Collator(undefined, { numeric: true });
  const difference = (a: Row, b: Row) => {
    for (const { column, descending } of sortings) {
      const key = column === 'dateTime' ? 'sortableTime' : column;
      const order = compare(String(a[key] ?? ''), String(b[key] ?? ''));
      if (order) return descending ? -order : order;
    }
    return 0;
  };
  return [...rows].sort(difference);
}
