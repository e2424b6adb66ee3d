import { dateOf } from './days.ts';
import type { Employee } from './people.ts';
import { chance, daysFromNow, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

export interface LeaveType {
  id: number;
  name: string;
  /** Days per year. */
  credit: number;
}

/** An employee's application for leave, or an absence that the office has entered. */
export interface Leave {
  /** Not unique: an application and an absence can have the same id. */
  id: number;
  employee: Employee;
  type: LeaveType;
  first_day: string;
  last_day: string;
  half_day?: 'forenoon' | 'afternoon';
  reason: string;
  state: 'pending' | 'approved' | 'rejected' | 'marked_as_absent';
  /** The employee who has decided, and their comment. */
  approver?: Employee;
  remark: string;
  /** The unpaid days. */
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

/** The newest records come first. */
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
    // Nobody has decided about this application in time.
    leave(others[3], casual, -12, 1, 'pending', { reason: 'A funeral' }),
    ...many(isLarge ? 59 : 1, 3, 1, () => 'pending'),
    // This uses three of the four days for training.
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
  // The gate keeper has no credit, so all their leave is additional.
  if (isLarge) {
    const first_day = dayText(daysFromNow(-30));
    leaves.push(leave(gateKeeper, casual, -30, 2, 'approved', { loss_of_pay: [first_day] }));
  }
  return leaves.toReversed();
});

/** The number of calendar days. A half day counts as 0.5. */
export function daysOf({ first_day, last_day, half_day }: Leave): number {
  const days = Math.round((Number(dateOf(last_day)) - Number(dateOf(first_day))) / 86_400_000) + 1;
  return half_day ? 0.5 : days;
}

/** Whether an application is pending and its last day has not passed. */
export const isOpen = ({ state, last_day }: Leave): boolean =>
  state === 'pending' && last_day >= dayText(new Date());

export function eachDayOf(leave: Leave): string[] {
  return Array.from({ length: Math.ceil(daysOf(leave)) }, (_, index) => {
    const day = dateOf(leave.first_day);
    day.setDate(day.getDate() + index);
    return dayText(day);
  });
}

/** The days of a leave that exceed the employee's credit for this type. */
export function additionalDaysOf(school: School, leave: Leave): string[] {
  const { types } = balanceOf(school, leave.employee, leave);
  const { credit, taken } = types.find(({ type }) => type === leave.type)!;
  return eachDayOf(leave).slice(Math.floor(credit - taken));
}

/** The employee's credit for each type, and the days taken in the last year. `additional` are days beyond the credit. */
export function balanceOf(school: School, employee: Employee, except?: Leave) {
  const yearAgo = dayText(daysFromNow(-365));
  const taken = leavesOf(school).filter(
    (leave) =>
      leave !== except &&
      leave.employee === employee &&
      leave.state === 'approved' &&
      leave.first_day > yearAgo,
  );
  const hasCredit = employee !== school.employees[2];
  const types = leaveTypesOf(school).map((type) => {
    const credit = hasCredit ? type.credit : 0;
    const days = taken
      .filter((leave) => leave.type === type)
      .reduce((sum, leave) => sum + daysOf(leave), 0);
    const additional = Math.max(0, days - credit);
    return { type, credit, taken: days - additional, additional };
  });
  const loss_of_pay = taken.flatMap((leave) => leave.loss_of_pay).length;
  return { types, loss_of_pay };
}

/** The leaves of all employees who are not at work on a day. */
export const employeesAway = (school: School, day: string): Leave[] =>
  leavesOf(school).filter(
    ({ state, first_day, last_day }) =>
      (state === 'approved' || state === 'marked_as_absent') && first_day <= day && day <= last_day,
  );
