/*
 * Keeps the gate register of a school: entries, passes and visits. The loop over `KINDS` gives
 * each kind the same routes to list, describe, show, delete and create records, and `actionsOf`
 * turns the rights of an account into the actions that these routes check and report as
 * `privileges`. `rowOf` and `detailsOf` shape records for replies, and `reportOn` selects them for
 * the head's reports. New records go to the front of the arrays from `gateRecordsOf`, an order on
 * which `reportOn` relies. A two-way pass is later completed, and a pending visit approved or
 * denied, by routes of their own.
 */
import { listFor, only, pageOf, type Feature } from '../feature.ts';
import { codesOf, sendCode } from '../codes.ts';
import { dateOf, dayIn, hourText } from '../records/days.ts';
import {
  entryTypesOf,
  findByUserId,
  gateRecordsOf,
  gateSchemaOf,
  nextId,
  type GateField,
  type GateKind,
  type GateRecord,
} from '../records/gate.ts';
import { notify } from '../records/notifications.ts';
import type { Employee, Student } from '../records/people.ts';
import { daysFromNow, dayText } from '../records/samples.ts';
import type { Account, School } from '../records/schools.ts';
import { fileUrl } from '../servers/bucket.ts';

/** Each kind of record has its own path, and its own name for the list in a reply. */
const KINDS: [kind: GateKind, path: string, list: string][] = [
  ['user_entry_log', 'user_entry_logs', 'user_entries'],
  ['gate_pass', 'gate_passes', 'gate_passes'],
  ['visitor_record', 'visitor_records', 'visitor_records'],
];

/**
 * The first match wins, so an administrator who also has the gate right keeps the full list. An
 * empty list means that the account may do nothing with this kind, unless a route makes an
 * exception for the employee being visited.
 */
function actionsOf({ client_id }: School, { rights }: Account, kind: GateKind): string[] {
  if (rights.includes('administrator'))
    return ['index', 'show', 'create', 'update', 'update_status', 'destroy'];
  if (!rights.includes('gate')) return [];
  if (client_id !== 'hilltop') return ['index', 'show', 'create', 'update', 'update_status'];
  // At this school the gate can list, create and update passes but not open one, as 'show' is
  // absent, and it has no access to entries or visits.
  return kind === 'gate_pass' ? ['index', 'create', 'update'] : [];
}

/**
 * The `batch` field alone tells the two types apart, so an employee must never get a field of that
 * name.
 */
const isStudent = (person: Student | Employee): person is Student => 'batch' in person;

/**
 * Values come from a request body and can have any type. Anything but a non-empty string becomes
 * '', so `hourText` gets real text only.
 */
const timeIn = (school: School, time: unknown) =>
  typeof time === 'string' && time ? hourText(school, time) : '';

/** A record in a list. `detailsOf` returns more fields. */
function rowOf(school: School, kind: GateKind, record: GateRecord) {
  const { person, values } = record;
  const row = { id: record.id, date: record.day, status: record.status };
  const times = {
    time_in: timeIn(school, values['time_in']),
    time_out: timeIn(school, values['time_out']),
  };
  // A visit is shown from the visitor's side: the student in `person` is left out, and the user
  // fields describe the employee. Ids divisible by 9, such as 18, show that employee as deleted.
  if (kind === 'visitor_record')
    return {
      ...row,
      ...times,
      visitor_name: values['visitor_name'],
      visitor_deleted: !!record.deleted,
      visitor_type: record.visitor_type === 'parent' ? 'Parent' : 'Visitor',
      // For visits, the user is the employee whom the visitor wants to see.
      user_name: record.visitee?.full_name,
      user_deleted: record.id % 9 === 0,
    };
  return {
    ...row,
    ...times,
    user_name: person.full_name,
    user_deleted: !!record.deleted,
    user_type: isStudent(person) ? 'Student' : 'Employee',
    batch_or_department: isStudent(person) ? person.batch.full_name : person.department.name,
  };
}

function detailsOf(school: School, kind: GateKind, record: GateRecord) {
  const { values, additional, visitee } = record;
  const photo = values['photo'] as { url: string; name: string } | undefined;
  // The order matters, because later keys replace earlier ones. The raw values come first, then
  // the row with its formatted times, then the date and the entry type as text. With `values`
  // last, the raw time and the number of the entry type would win.
  return {
    ...values,
    ...rowOf(school, kind, record),
    date: dayIn(school, record.day),
    entry_type: entryTypesOf(school.locale)[values['entry_type'] as number],
    visitee: visitee && `${visitee.full_name} - ${visitee.department.name}`,
    visitor_photo_url: photo?.url,
    visitor_photo_file_name: photo?.name,
    additional_details: listFor(
      school,
      gateSchemaOf(school, kind).additional.map((field) => additionalDetail(field, additional)),
    ),
  };
}

function additionalDetail(field: GateField, additional: GateRecord['additional']) {
  const { type, label, options, gate_keeping_addl_field_id: id } = field;
  // Object keys are strings, so an id finds its value whether it is a number or text.
  const value = additional[id!];
  // Options are numbered again by position, whatever their keys were: { a: 'Car', b: 'Bus' }
  // becomes { 0: 'Car', 1: 'Bus' }.
  return {
    label,
    type,
    // The server stores booleans as letters.
    value: typeof value === 'boolean' ? (value ? 't' : 'f') : value,
    options: options && Object.fromEntries(Object.values(options).entries()),
  };
}

/** The records that match the filter of a report, and the first and last day of the report. */
function reportOn(school: School, query: Record<string, string | undefined>) {
  const records = gateRecordsOf(school)[query['entry_type'] as GateKind];
  const today = dayText(new Date());
  // Days are compared as text. A week is today and the six days before it. A custom range without
  // a start begins with '', which sorts before every day, and without an end it stops today.
  const ranges: Record<string, string[] | undefined> = {
    today: [today, today],
    week: [dayText(daysFromNow(-6)), today],
    custom: [query['start_date'] ?? '', query['end_date'] ?? today],
  };
  // Any other `date_range` means the whole register. Its first day is that of the last record,
  // since new records are put at the front. An empty register gives today for both ends.
  const [first, last] = ranges[query['date_range'] ?? ''] ?? [records.at(-1)?.day ?? today, today];
  const name = (query['username'] ?? '').toLowerCase();
  // Visits are searched by the name of the visitor, other records by that of the person. An empty
  // search matches everyone, since every string includes ''.
  const matches = ({ day, person, values }: GateRecord) =>
    first <= day &&
    day <= last &&
    ((values['visitor_name'] as string | undefined) ?? person.full_name)
      .toLowerCase()
      .includes(name);
  return { first, last, records: records.filter(matches) };
}

/** Entries, passes and visits at the gate. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const head = only(({ rights }) => rights.includes('administrator'));
  // A refusal is sent with status 200, so the app has to look at `success`. Without a message, the
  // `error` key disappears from the JSON.
  const refusal = (error?: string) => ({ success: 0, error });

  for (const [kind, path, list] of KINDS) {
    members.get(`/api/${path}`, staff, (c) => {
      const { school, account } = c.var;
      const { start_date, end_date = '', page } = c.req.query();
      const actions = actionsOf(school, account, kind);
      // An account without 'index' gets an empty list instead of an error. The dates count only if
      // `start_date` is given, and `end_date` must then come with it, because '' sorts before
      // every day.
      const records = gateRecordsOf(school)[kind].filter(
        ({ day }) =>
          actions.includes('index') && (!start_date || (start_date <= day && day <= end_date)),
      );
      const rows = pageOf(records, page).map((record) => rowOf(school, kind, record));
      // The 10 has to match the number of rows that `pageOf` returns when no size is passed. For
      // example, 23 records make 3 pages.
      return c.json({
        [list]: listFor(school, rows),
        pagination: { total_page: Math.ceil(records.length / 10) },
        privileges: { actions, show_reports: account.rights.includes('administrator') ? 1 : 0 },
      });
    });

    // This route must be registered before the one with `:id`, which would otherwise take "new"
    // for an id.
    members.get(`/api/${path}/new`, staff, (c) => {
      const { fields, additional } = gateSchemaOf(c.var.school, kind, c.req.query('visitor_type'));
      // Without additional fields the spread value is the number 0, which adds no key.
      const schema = {
        ...fields,
        ...(additional.length && { additional_details: { items: additional } }),
      };
      return c.json({ schema });
    });

    members.get(`/api/${path}/:id`, staff, (c) => {
      const { school, account } = c.var;
      const record = gateRecordsOf(school)[kind].find(({ id }) => String(id) === c.req.param('id'));
      // Employees can always approve or refuse their own visitors.
      const isVisited = !!record?.visitee && record.visitee === account.employee;
      const actions = actionsOf(school, account, kind);
      if (!record || !(isVisited || actions.includes('show'))) return c.json(refusal());
      return c.json({
        success: 1,
        data: detailsOf(school, kind, record),
        privileges: { actions: isVisited ? [...actions, 'update_status'] : actions },
      });
    });

    members.delete(`/api/${path}/:id`, staff, (c) => {
      const records = gateRecordsOf(c.var.school)[kind];
      const index = records.findIndex(({ id }) => String(id) === c.req.param('id'));
      if (index < 0 || !actionsOf(c.var.school, c.var.account, kind).includes('destroy'))
        return c.json(refusal());
      // This changes the shared array itself, so later lists and reports no longer contain the
      // record.
      records.splice(index, 1);
      return c.json({ success: 1 });
    });

    members.post(`/api/${path}`, staff, async (c) => {
      const { school } = c.var;
      if (!actionsOf(school, c.var.account, kind).includes('create')) return c.json(refusal());
      // The fields are wrapped in an object named like the path, for example { gate_passes: { ...
      // } }. If that key is missing, the values are simply empty.
      const sent = (await c.req.json<Record<string, Record<string, unknown> | undefined>>())[path];
      const { additional_details = [], ...values } = sent ?? {};
      // The person of a visit is a student, which the guardian check below depends on. Entries and
      // passes can also belong to employees.
      const people =
        kind === 'visitor_record' ? school.students : [...school.students, ...school.employees];
      const person = findByUserId(people, values['user_id'] ?? values['student_id']) as
        Student | Employee;
      if (!person) return c.json(refusal('Nobody has this user id.'));
      // Permission is optional, but if somebody is named, it must be an employee of this school.
      const permission = values['permitted_by_id'];
      if (permission && !findByUserId(school.employees, permission))
        return c.json(refusal('Nobody here can have permitted this.'));

      // The record is built here but stored only at the end, so a refused visit leaves nothing in
      // the register.
      const records = gateRecordsOf(school)[kind];
      const record: GateRecord = {
        id: nextId(records),
        day: dayText(new Date()),
        person,
        values,
        additional: Object.fromEntries(
          (additional_details as { gate_keeping_addl_field_id: string; value: unknown }[]).map(
            (detail) => [detail.gate_keeping_addl_field_id, detail.value],
          ),
        ),
      };
      // Only a two-way pass waits for a return, and 'return_pending' is the one status from which
      // a pass can be completed. Other passes have no status.
      if (kind === 'gate_pass' && values['two_way']) record.status = 'return_pending';
      if (kind === 'visitor_record') {
        const visitee = school.employees.find(({ id }) => id === values['visitee_id']);
        // A visit without a guardian is by an ordinary visitor. A guardian must be one of this
        // student's own, and makes the visitor a parent.
        const guardian = values['guardian_id'];
        const isValidGuardian =
          !guardian || (person as Student).guardians.some(({ id }) => id === guardian);
        if (!visitee || !isValidGuardian)
          return c.json(refusal('The visit names the wrong people.'));
        const photo = values['visitor_photo'] as
          { attachment_path: string; attachment_name: string } | undefined;
        // `values` is the same object that the record holds, so the photo becomes part of the
        // record and `detailsOf` finds it there.
        if (photo)
          values['photo'] = {
            url: fileUrl(school, photo.attachment_path),
            name: photo.attachment_name,
          };
        Object.assign(record, {
          visitee,
          status: 'pending',
          visitor_type: guardian ? 'parent' : 'visitor',
        });
        notify(school, [visitee], {
          initiator: String(values['visitor_name']),
          content: 'waits for you at the gate',
          payload: { target: 'visitor_entry', target_value: record.id },
        });
      }
      // New records go first. Appending them instead would give `reportOn` the wrong first day.
      records.unshift(record);
      return c.json({ success: 1 });
    });
  }

  members.get('/api/gate_management/reports', head, (c) => {
    const { school } = c.var;
    const { records } = reportOn(school, c.req.query());
    const kind = c.req.query('entry_type') as GateKind;
    const rows = pageOf(records, c.req.query('page')).map((record) => ({
      ...rowOf(school, kind, record),
      ...(record.visitee && {
        visitee: record.visitee.full_name,
        employee_number: record.visitee.employee_number,
      }),
    }));
    // This counts all matches, not just the rows on this page.
    return c.json({
      success: 1,
      data: listFor(school, rows),
      pagination: { total_records: records.length },
    });
  });

  members.get('/api/gate_management/statistics', head, (c) => {
    const { first, last, records } = reportOn(c.var.school, c.req.query());
    const dates: string[] = [];
    // `setDate` moves the date on and rolls over at the end of a month, so 31 January is followed
    // by 1 February. Both ends of the range are included.
    for (const date = dateOf(first); dayText(date) <= last; date.setDate(date.getDate() + 1))
      dates.push(dayText(date));
    // Days without records count as 0, which keeps both lists equally long and in step.
    const entry_count = dates.map((date) => records.filter(({ day }) => day === date).length);
    return c.json({ success: 1, data: { dates, entry_count } });
  });

  members.put('/api/gate_passes/:id', staff, async (c) => {
    const { school, account } = c.var;
    const pass = gateRecordsOf(school).gate_pass.find(({ id }) => String(id) === c.req.param('id'));
    const mayUpdate = actionsOf(school, account, 'gate_pass').includes('update');
    // An unknown id fails this test too, because its status is undefined. A completed pass is
    // refused, so a return is recorded once.
    if (pass?.status !== 'return_pending' || !mayUpdate) return c.json(refusal());
    const { gate_passes } = await c.req.json<{ gate_passes: { time_in: string } }>();
    pass.values['time_in'] = gate_passes.time_in;
    pass.status = 'completed';
    return c.json({ success: 1 });
  });

  members.patch('/api/visitor_records/:id/update_status', staff, (c) => {
    const { school, account } = c.var;
    const visit = gateRecordsOf(school).visitor_record.find(
      ({ id }) => String(id) === c.req.param('id'),
    );
    const isVisited = !!visit?.visitee && visit.visitee === account.employee;
    const mayAnswer =
      isVisited || actionsOf(school, account, 'visitor_record').includes('update_status');
    if (!visit || !mayAnswer) return c.json(refusal());
    // An answer is final: only a pending visit can still change.
    if (visit.status !== 'pending') return c.json(refusal('This visit has been answered.'));
    const isApproved = c.req.query('status') === 'approved';
    // Any status other than 'approved' denies the visit. An approval by somebody other than the
    // visited employee gets its own status, even if an administrator gave it.
    visit.status = isApproved ? (isVisited ? 'approved' : 'approved_by_gate_keeper') : 'denied';
    return c.json({ success: 1 });
  });

  members.post('/api/visitor_otp/:step', staff, (c) => {
    const { school } = c.var;
    const { mobile_number, otp_secret = '', otp_value } = c.req.query();
    const codes = codesOf(school);
    if (c.req.param('step') === 'verify_visitor_otp')
      return c.json({ success: codes.get(otp_secret)?.value === otp_value ? 1 : 0 });
    // The code stored under the previous secret is removed before a new one is sent. The app needs
    // the new secret from the reply for the step that verifies.
    codes.delete(otp_secret);
    const secret = sendCode(school, [], undefined, mobile_number);
    return c.json({ success: 1, mobile_otp: { otp_secret: secret } });
  });
};
