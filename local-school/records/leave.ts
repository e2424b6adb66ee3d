import { dateOf } from './days.ts';
import type { Employee } from './people.ts';
import { chance, daysFromNow, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

export interface LeaveType {
  id: number;
  name: string;
  /** Days a year. */
  credit: number;
}

/** What an employee has applied for, or an absence that the office has noted without him. */
export interface Leave {
  /** Applications and absences are counted apart. */
  id: number;
  employee: Employee;
  type: LeaveType;
  first_day: string;
  last_day: string;
  half_day?: 'forenoon' | 'afternoon';
  reason: string;
  state: 'pending' | 'approved' | 'rejected' | 'marked_as_absent';
  /** Who has decided, and what he wrote. */
  approver?: Employee;
  remark: string;
  /** Days that cost pay. */
  loss_of_pay: string[];
  attachments: { name: string; type: string; url: string }[];
}

export const leaveTypesOf = perSchool(({ client_id, locale }): LeaveType[] => {
  const names =
    locale === 'ar'
      ? ['إجازة عارضة', 'إجازة مرضية', 'تدريب']
      : ['Casual leave', 'Sick leave', 'Training and conferences'];
  const first = client_id === 'hilltop' ? 71 : 64;
  return names.map((name, index) => ({ id: first + index, name, credit: [12, 10, 4][index] }));
});

const REASONS = ['Moving house', 'A cold', 'Conference', '', 'My daughter graduates, far away'];

/** The newest comes first. */
export const leavesOf = perSchool((school): Leave[] => {
  const [casual, sick, training] = leaveTypesOf(school);
  const [head, teacher, gateKeeper, ...others] = school.employees;
  const file = (name: string) => ({
    name,
    type: 'application/pdf',
    url: `/local/assets/files/${encodeURIComponent(name)}`,
  });
  const ids = { application: 0, absence: 0 };
  const leave = (
    employee: Employee,
    type: LeaveType,
    startsIn: number,
    days: number,
    state: Leave['state'],
    rest: Partial<Leave> = {},
  ): Leave => ({
    id: ++ids[state === 'marked_as_absent' ? 'absence' : 'application'],
    employee,
    type,
    first_day: dayText(daysFromNow(startsIn)),
    last_day: dayText(daysFromNow(startsIn + days - 1)),
    reason: '',
    state,
    approver: state === 'approved' || state === 'rejected' ? head : undefined,
    remark: '',
    loss_of_pay: [],
    attachments: [],
    ...rest,
  });

  const isLarge = others.length > 10;
  const many = (
    length: number,
    first: number,
    step: number,
    state: (index: number) => Leave['state'],
  ) =>
    Array.from({ length }, (_, index) =>
      leave(
        others[index % others.length],
        [casual, sick, training][Math.floor(index / others.length) % 3],
        first + step * index,
        1 + Math.floor(chance(index) * 3),
        state(index),
        { reason: REASONS[index % REASONS.length] },
      ),
    );
  const past = isLarge ? 300 : 12;
  const leaves = [
    ...many(past, -3 * past - 4, 3, (index) => (index % 9 ? 'approved' : 'rejected')),
    leave(others[1], sick, 0, 1, 'marked_as_absent'),
    leave(others[2], training, -1, 3, 'approved', { reason: 'Conference' }),
    // Nobody has decided in time.
    leave(others[3], casual, -12, 1, 'pending', { reason: 'A funeral' }),
    ...many(isLarge ? 59 : 1, 3, 1, () => 'pending'),
    // Of the training, a day is left.
    leave(teacher, training, -120, 3, 'approved', { reason: 'First aid' }),
    leave(teacher, casual, -90, 3, 'approved', { reason: 'Wedding', remark: 'Enjoy it.' }),
    leave(teacher, sick, -60, 1, 'approved', { reason: 'Dentist', half_day: 'forenoon' }),
    leave(teacher, casual, -40, 2, 'rejected', { remark: 'The exams are that week.' }),
    leave(teacher, sick, -20, 1, 'marked_as_absent'),
    leave(teacher, training, 12, 2, 'pending', {
      reason: 'Teaching fractions, a course',
      attachments: [file('Programme.pdf'), file('Invitation & map.pdf')],
    }),
  ];
  // The gate keeper has no credit: whatever he takes is additional.
  if (isLarge) {
    const first_day = dayText(daysFromNow(-30));
    leaves.push(leave(gateKeeper, casual, -30, 2, 'approved', { loss_of_pay: [first_day] }));
  }
  return leaves.toReversed();
});

/** Days by the calendar; a half day counts half. */
export function daysOf({ first_day, last_day, half_day }: Leave): number {
  const days = Math.round((Number(dateOf(last_day)) - Number(dateOf(first_day))) / 86_400_000) + 1;
  return half_day ? 0.5 : days;
}

/** Whether an application still waits for a decision that comes in time. */
export const isOpen = ({ state, last_day }: Leave): boolean =>
  state === 'pending' && last_day >= dayText(new Date());

/** Each day of a leave. */
export function eachDayOf(leave: Leave): string[] {
  return Array.from({ length: Math.ceil(daysOf(leave)) }, (_, index) => {
    const day = dateOf(leave.first_day);
    day.setDate(day.getDate() + index);
    return dayText(day);
  });
}

/** The days of a leave for which the credit of its type does not last. */
export function additionalDaysOf(school: School, leave: Leave): string[] {
  const { types } = balanceOf(school, leave.employee, leave);
  const { credit, taken } = types.find(({ type }) => type === leave.type)!;
  return eachDayOf(leave).slice(Math.floor(credit - taken));
}

/** What an employee has of each type, and has taken within the last year; `additional` is beyond the credit. */
export function balanceOf(school: School, employee: Employee, except?: Leave) {
  const yearAgo = dayText(daysFromNow(-365));
  const taken = leavesOf(school).filter(
    (one) =>
      one !== except &&
      one.employee === employee &&
      one.state === 'approved' &&
      one.first_day > yearAgo,
  );
  const hasCredit = employee !== school.employees[2];
  const types = leaveTypesOf(school).map((type) => {
    const credit = hasCredit ? type.credit : 0;
    const days = taken
      .filter((one) => one.type === type)
      .reduce((sum, one) => sum + daysOf(one), 0);
    const additional = Math.max(0, days - credit);
    return { type, credit, taken: days - additional, additional };
  });
  const loss_of_pay = taken.flatMap((one) => one.loss_of_pay).length;
  return { types, loss_of_pay };
}

/** Who is not at work on a day. */
export const employeesAway = (school: School, day: string): Leave[] =>
  leavesOf(school).filter(
    ({ state, first_day, last_day }) =>
      (state === 'approved' || state === 'marked_as_absent') && first_day <= day && day <= last_day,
  );
