import { Id, Model } from '../core/models/model';

/** A day beyond the credit. */
export class AdditionalLeave extends Model {
  /** As the server writes it; it goes back unchanged. */
  declare date: string;
  /** How it is shown. */
  declare record: string;
}

export class LeaveAttachment extends Model {
  declare name: string;
  declare type: string;
  declare url: string;
}

/** What an employee has applied for, or an absence that was noted without him. */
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
  /** A part lies beyond the credit; `lopFlag`: and costs pay. */
  declare isAdditional?: boolean;
  declare lopFlag?: boolean;
  declare additionalLeaveCount?: number;
  declare lopCount?: number;
  declare approvingManagerRecordFullName?: string;
  declare managerRemark?: string;
  /** Whether who decides may choose the days that cost pay, and whether they do at first. */
  declare canMarkLop?: boolean;
  declare isLop?: boolean;
  declare attachments?: LeaveAttachment[] | null;
  declare additionalLeaves?: AdditionalLeave[] | null;

  constructor(record?: object) {
    super(record, { attachments: LeaveAttachment, additionalLeaves: AdditionalLeave });
  }
}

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

/** Days from one to the other, both counted, whichever comes first. */
export const countDays = (from: string, to: string): number =>
  // Bare dates parse as UTC, so a clock change in between costs no day.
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
 * First and last day of "5 March 2024 - 7 March 2024", as YYYY-MM-DD. Servers write ranges in many
 * ways; of one that reads otherwise there are none, and it is shown as it came.
 */
export function daysOfRange(range?: string): string[] {
  const days = String(range ?? '')
    .split('-')
    .map(dayIn);
  return days.length <= 2 && days.every((day) => day !== undefined) ? days : [];
}

function dayIn(text: string): string | undefined {
  const [, day, name, year] = /^\s*(\d{1,2}) ([a-z]{3,9}) (\d{4})\s*$/i.exec(text) ?? [];
  const month = name ? MONTHS.findIndex((month) => month.startsWith(name.toLowerCase())) : -1;
  if (month < 0) return undefined;
  return `${year}-${String(month + 1).padStart(2, '0')}-${day.padStart(2, '0')}`;
}

export interface LeaveStatus {
  /** Key of its text. */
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
