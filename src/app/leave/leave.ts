import { Id, Model } from '../core/models/model';

/** A day that exceeds the employee's credit. */
export class AdditionalLeave extends Model {
  /** In the server's format, because the app sends it back. */
  declare date: string;
  /** The date as the page shows it. */
  declare record: string;
}

export class LeaveAttachment extends Model {
  declare name: string;
  declare type: string;
  declare url: string;
}

/** An employee's application for leave, or an absence that the school has entered. */
export class EmployeeLeave extends Model {
  declare id: Id;
  declare employeeId: Id;
  declare employeeName?: string;
  declare departmentName?: string;
  declare profilePhoto?: string;
  declare employeeLeaveTypeName?: string;
  declare dateRange?: string;
  declare daysCount?: number;
  declare isHalfDay?: boolean;
  declare halfDayType?: string;
  declare reason?: string;
  declare isPending?: boolean;
  declare isApproved?: boolean;
  declare isRejected?: boolean;
  declare markedAsAbsent?: boolean;
  /** Some days exceed the credit. */
  declare isAdditional?: boolean;
  /** These days are unpaid ("loss of pay"). */
  declare lopFlag?: boolean;
  declare additionalLeaveCount?: number;
  declare lopCount?: number;
  declare approvingManagerRecordFullName?: string;
  declare managerRemark?: string;
  /** The approver may choose unpaid days. */
  declare canMarkLop?: boolean;
  /** Whether unpaid days are switched on at first. */
  declare isLop?: boolean;
  declare attachments?: LeaveAttachment[] | null;
  declare additionalLeaves?: AdditionalLeave[] | null;

  constructor(record?: object) {
    super(record, { attachments: LeaveAttachment, additionalLeaves: AdditionalLeave });
  }
}

/** Identifies a record in a list, because an absence and an application can have the same id. */
export const keyOf = ({ id, markedAsAbsent }: EmployeeLeave): string =>
  `${markedAsAbsent ? 'absence ' : ''}${id}`;

export class LeaveType extends Model {
  declare id: Id;
  declare name: string;
  declare leavesTaken: number;
  declare availableLeaves: number;
}

export class LeaveOverview extends Model {
  declare totalLeaves?: number;
  declare totalLeavesTaken?: number;
  declare totalAvailableLeaves?: number;
  declare totalAdditionalLeaves?: number;
  declare totalLossOfPay?: number;
  declare canApply?: boolean;
  declare leaveTypes?: LeaveType[] | null;

  constructor(record?: object) {
    super(record, { leaveTypes: LeaveType });
  }
}

/** The number of days, including the first and the last. The order doesn't matter. */
export const countDays = (from: string, to: string): number =>
  // Dates without a time parse as UTC, so a clock change in between doesn't change the number.
  Math.abs(Date.parse(to) - Date.parse(from)) / 86_400_000 + 1;

const MONTHS = [
  'january',
  'february',
  'march',
  'april',
  'may',
  'june',
  'july',
  'august',
  'september',
  'october',
  'november',
  'december',
];

/**
 * The first and the last day of "5 March 2024 - 7 March 2024", as YYYY-MM-DD. Some servers
 * send other formats. The result is then empty, and the page shows the server's text.
 */
export function daysOfRange(range?: string): string[] {
  const days = String(range ?? '')
    .split('-')
    .map(readDay);
  return days.length <= 2 && days.every((day) => day !== undefined) ? days : [];
}

function readDay(text: string): string | undefined {
  const [, day, name, year] = /^\s*(\d{1,2}) ([a-z]{3,9}) (\d{4})\s*$/i.exec(text) ?? [];
  const month = name ? MONTHS.findIndex((month) => month.startsWith(name.toLowerCase())) : -1;
  if (month < 0) return undefined;
  return `${year}-${String(month + 1).padStart(2, '0')}-${day.padStart(2, '0')}`;
}

export interface LeaveStatus {
  /** The text key. */
  text: string;
  colour: string;
}

export const statusesOf = (leave: EmployeeLeave): LeaveStatus[] =>
  [
    leave.isPending && { text: 'my_leave.pending_approval', colour: 'warning' },
    leave.markedAsAbsent && { text: 'my_leave.mark_as_absent', colour: 'medium' },
    leave.isRejected && { text: 'my_leave.leave_rejected', colour: 'danger' },
    leave.isApproved && { text: 'my_leave.leave_approved', colour: 'success' },
  ].filter((status) => !!status);
