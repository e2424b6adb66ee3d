/*
 * Serves leave of employees over HTTP: balance, lists, applying, withdrawing and deciding. A guard
 * lets in the employee whose number is in the path or an administrator, and single handlers narrow
 * this further. An application passes reasonsToRefuse, enters the school's list as pending, and
 * then is withdrawn by its owner or decided by an administrator. The handlers change that list and
 * its entries in place, so they rely on leavesOf giving the same array again for the same school.
 * leaveRecord turns an entry into the shape of the replies.
 */
import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { dayIn } from '../records/days.ts';
import {
  additionalDaysOf,
  balanceOf,
  daysOf,
  eachDayOf,
  isOpen,
  leavesOf,
  leaveTypesOf,
  type Leave,
} from '../records/leave.ts';
import { notify } from '../records/notifications.ts';
import type { Account, School } from '../records/schools.ts';
import { fileUrl } from '../servers/bucket.ts';

const mayDecide = ({ rights }: Account) => rights.includes('administrator');

/**
 * The set drops a repeated day, so leave of a single day gives one date, and longer leave gives
 * two dates joined by a dash.
 */
const rangeOf = (school: School, { first_day, last_day }: Leave): string =>
  [...new Set([first_day, last_day])].map((day) => dayIn(school, day)).join(' - ');

function leaveRecord(school: School, leave: Leave) {
  // The flags below come from this one state, so exactly one of them is true for a leave in one of
  // the four states.
  const { employee, type, state } = leave;
  // A marked absence gets no additional days here, which also turns off is_additional and both pay
  // flags in the record.
  const additional = state === 'marked_as_absent' ? [] : additionalDaysOf(school, leave);
  // Sick leave is always paid.
  const mayCostPay = additional.length > 0 && type !== leaveTypesOf(school)[1];
  return {
    id: leave.id,
    employee_id: employee.id,
    employee_name: employee.full_name,
    department_name: employee.department.name,
    profile_photo: employee.profile_photo,
    employee_leave_type_name: type.name,
    date_range: rangeOf(school, leave),
    days_count: daysOf(leave),
    is_half_day: !!leave.half_day,
    half_day_type: leave.half_day ?? '',
    reason: leave.reason,
    is_pending: state === 'pending',
    is_approved: state === 'approved',
    is_rejected: state === 'rejected',
    marked_as_absent: state === 'marked_as_absent',
    is_additional: additional.length > 0,
    lop_flag: leave.loss_of_pay.length > 0,
    additional_leave_count: additional.length,
    lop_count: leave.loss_of_pay.length,
    approving_manager_record_full_name: leave.approver?.full_name ?? '',
    manager_remark: leave.remark,
    can_mark_lop: mayCostPay,
    is_lop: mayCostPay,
    attachments: listFor(school, leave.attachments),
    additional_leaves: listFor(
      school,
      additional.map((date) => ({ date, record: dayIn(school, date) })),
    ),
  };
}

/**
 * Collects all reasons at once, so that the user sees them together; an empty list means that the
 * leave is accepted. It must run before the leave is added to the list, or the leave would overlap
 * with itself.
 */
function reasonsToRefuse(school: School, leave: Leave): string[] {
  const days = eachDayOf(leave);
  // Two ranges overlap when each starts no later than the other ends. Leave from day 3 to 5
  // clashes with leave from day 5 to 7, as both hold day 5, but not with day 6 to 7. The days are
  // compared as texts, so they need a format whose text order is the order of time. Rejected leave
  // does not block a new application.
  const overlaps = leavesOf(school).some(
    (other) =>
      other.employee === leave.employee &&
      other.state !== 'rejected' &&
      other.first_day <= leave.last_day &&
      other.last_day >= leave.first_day,
  );
  // The credit is compared with the days of this application alone: with a credit of 10, an
  // application for 10 days passes and one for 11 is refused.
  const { name, credit } = leave.type;
  return [
    ...(days.length ? [] : ['The last day is before the first one.']),
    ...(overlaps ? ['You have leave on one of these days already.'] : []),
    ...(credit < days.length ? [`${name}: ${credit} days a year at most.`] : []),
  ];
}

/** Leave of employees. They apply for it, and the head of the school decides. */
export const feature: Feature = ({ members }) => {
  const path = '/api/employees/:employee{[0-9]+}/leaves';
  // An account without an employee gives undefined here, which equals no number, so it owns no
  // leave.
  const isOwn = (c: SchoolContext) =>
    c.var.account.employee?.id === Number(c.req.param('employee'));
  // Both the id and the employee in the path must match. Marked absences are found only on
  // request, so withdrawing and deciding, which leave out the second argument, cannot reach them.
  const find = (c: SchoolContext, isAbsence = false) =>
    leavesOf(c.var.school).find(
      ({ id, employee, state }) =>
        id === Number(c.req.param('id')) &&
        employee.id === Number(c.req.param('employee')) &&
        (state === 'marked_as_absent') === isAbsence,
    );

  // Hono runs matching handlers in the order of registration, so this guard has to stay above the
  // routes that it protects.
  members.use(`${path}/*`, async (c: SchoolContext, next) =>
    isOwn(c) || mayDecide(c.var.account) ? next() : c.json({ error: 'not allowed' }, 403),
  );

  members.get(path, (c) => {
    const { school, account } = c.var;
    // Compares the employee objects themselves, so the account and the leave must refer to the
    // same object. The filter follows the account, not the number in the path.
    const own = leavesOf(school).filter(({ employee }) => employee === account.employee);
    const employee_leaves = own.map((leave) => leaveRecord(school, leave));
    return c.json({ success: true, employee_leaves: listFor(school, employee_leaves) });
  });

  members.get(`${path}/overview`, (c) => {
    const { school, account } = c.var;
    // Needs an account that has an employee.
    const { types, loss_of_pay } = balanceOf(school, account.employee!);
    // Adds up one column over all types of leave. Credits of 10 and 5 with 4 and 1 days taken give
    // totals of 15 and 5, so 10 days are available.
    const sum = (key: 'credit' | 'taken' | 'additional') =>
      types.reduce((total, type) => total + type[key], 0);
    return c.json({
      success: true,
      employee_leave: {
        total_leaves: sum('credit'),
        total_leaves_taken: sum('taken'),
        total_available_leaves: sum('credit') - sum('taken'),
        total_additional_leaves: sum('additional'),
        total_loss_of_pay: loss_of_pay,
        can_apply: !mayDecide(account),
        leave_types: types.map(({ type, credit, taken }) => ({
          id: type.id,
          name: type.name,
          leaves_taken: taken,
          available_leaves: credit - taken,
        })),
      },
    });
  });

  // Registers two routes that differ in their filter. The filters are opposites, so each leave of
  // the school is in exactly one of the lists, whichever employee the path names.
  for (const [list, isListed] of [
    ['pending_leave_applications', isOpen],
    ['past_leave_applications', (leave: Leave) => !isOpen(leave)],
  ] as const)
    members.get(`${path}/${list}`, only(mayDecide), (c) => {
      const { school } = c.var;
      const leaves = leavesOf(school).filter(isListed);
      // This call passes no page size, while last_page below counts 10 leaves to a page, so the
      // default of pageOf must agree with that. 21 leaves give 3 pages, and an empty list still
      // gives 1.
      const page = pageOf(leaves, c.req.query('page'));
      return c.json({
        success: true,
        employee_leaves: listFor(
          school,
          page.map((leave) => leaveRecord(school, leave)),
        ),
        pagination: { last_page: Math.max(1, Math.ceil(leaves.length / 10)) },
      });
    });

  members.get(`${path}/:id{[0-9]+}`, (c) => {
    // Without this query parameter, the id of a marked absence is answered as withdrawn.
    const leave = find(c, c.req.query('marked_as_absent') === 'true');
    if (!leave)
      return c.json({ success: false, description: 'This application has been withdrawn.' });
    return c.json({ success: true, employee_leave: leaveRecord(c.var.school, leave) });
  });

  // The fields of the application come in the query, and only the attachments come in the body.
  members.post(path, async (c) => {
    const { school, account } = c.var;
    const query = (name: string) => c.req.query(name) ?? '';
    const type = leaveTypesOf(school).find(
      ({ id }) => id === Number(query('employee_leave_type_id')),
    );
    // The guard lets administrators through to the paths of others, so this check is what keeps
    // them from applying in another employee's name.
    if (!isOwn(c) || !type)
      return c.json({ success: false, description: 'There is no such type of leave.' });
    const { attachments } = await c.req.json<{ attachments: Record<string, string>[] }>();
    // The id is one above the highest in the school: after 3 and 7 comes 8. Unless is_multiple is
    // set, the end date is ignored and the leave ends on its first day.
    const leave: Leave = {
      id: Math.max(...leavesOf(school).map(({ id }) => id)) + 1,
      employee: account.employee!,
      type,
      first_day: query('start_date'),
      last_day: query('is_multiple') === 'true' ? query('end_date') : query('start_date'),
      half_day:
        query('is_half_day') === 'true'
          ? ((query('half_day_type') || 'forenoon') as Leave['half_day'])
          : undefined,
      reason: query('reason'),
      state: 'pending',
      remark: '',
      loss_of_pay: [],
      attachments: attachments.map((file) => ({
        name: file.attachment_name,
        type: file.attachment_type,
        url: fileUrl(school, file.attachment_path),
      })),
    };
    const reasons = reasonsToRefuse(school, leave);
    if (reasons.length)
      return c.json({ success: false, description: 'The application was refused.', reasons });
    // New applications go to the front, so they come first in the lists, which keep this order.
    leavesOf(school).unshift(leave);
    notify(school, [school.employees[0]], {
      initiator: account.full_name,
      content: `applied for leave: ${rangeOf(school, leave)}`,
      payload: { target: 'employee_leave', link_text: 'approve_leave' },
    });
    return c.json({ success: true });
  });

  members.delete(`${path}/:id{[0-9]+}`, (c) => {
    const leave = find(c);
    // The state check also covers a leave that was not found. Past this line, leave is an entry of
    // the list, so indexOf cannot give -1, which would make splice remove the last entry.
    if (!isOwn(c) || leave?.state !== 'pending') return c.json({ success: false });
    const leaves = leavesOf(c.var.school);
    leaves.splice(leaves.indexOf(leave), 1);
    return c.json({ success: true });
  });

  // Both decisions share one handler; the action is the end of the path and the state is what it
  // stores.
  for (const [action, state] of [
    ['approve_leave', 'approved'],
    ['deny_leave', 'rejected'],
  ] as const)
    members.post(`${path}/:id{[0-9]+}/${action}`, only(mayDecide), (c) => {
      const { school, account } = c.var;
      const leave = find(c);
      if (!leave)
        return c.json({ success: false, description: 'This application has been withdrawn.' });
      // Only a repeat of the same decision is refused. An approved leave can still be rejected,
      // and the other way round.
      if (leave.state === state)
        return c.json({ success: false, description: 'Somebody else has decided already.' });
      // Changes the entry in place, so the list shows the decision at once. Splitting an empty
      // text gives one empty text, which the filter drops, so an approval without dates costs no
      // pay. A rejection clears dates that an earlier approval stored.
      Object.assign(leave, {
        state,
        approver: account.employee,
        remark: c.req.query('remarks') ?? '',
        loss_of_pay:
          state === 'approved' ? (c.req.query('dates') ?? '').split(',').filter(Boolean) : [],
      });
      // The state itself is part of the text, as in "approved your leave".
      notify(school, [leave.employee], {
        initiator: account.full_name,
        content: `${state} your leave`,
        payload: { target: 'employee_leave', link_text: 'view_leave' },
      });
      return c.json({ success: true });
    });
};
