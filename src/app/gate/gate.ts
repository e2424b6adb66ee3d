import { dayText } from '../core/dates/dates';
import { Id, Model } from '../core/models/model';

export type GateKind = 'userEntry' | 'gatePass' | 'userVisit';

/** A record of the gate, whatever its kind: its row in a list, or all that is known of it. */
export class GateRecord extends Model {
  declare id: Id;
  declare date?: string;
  declare userName?: string;
  declare userDeleted?: boolean;
  declare visitorName?: string;
  declare visitorDeleted?: boolean;
  declare userType?: string;
  declare visitorType?: string;
  /** Who is visited. Only reports have his number. */
  declare visitee?: string;
  declare employeeNumber?: string;
  declare batchOrDepartment?: string;
  declare timeIn?: string;
  declare timeOut?: string;
  declare status?: string;
  declare twoWay?: unknown;
  declare visitorPhotoUrl?: string;
  declare visitorPhotoFileName?: string;
  /** Members keep the server's names. */
  declare additionalDetails?: AdditionalDetail[] | null;
}

/** A field that the school has set up for itself. */
export interface AdditionalDetail {
  label: string;
  type: string;
  value?: unknown;
  options?: Record<string, string> | null;
}

interface KindOfRecord {
  /** Its address; a record's is that and its id. */
  path: string;
  /** Its name in reports. */
  entryType: string;
  /** The request for its list, and the name of the list in the reply. */
  load: 'getUserEntryList' | 'getGatePassList' | 'getUserVisitList';
  list: 'user_entries' | 'gate_passes' | 'visitor_records';
  /** Keys of its name and of the text for an empty list. */
  name: string;
  none: string;
  /** The same for reports. */
  noTable: string;
  noGraph: string;
  icon: string;
  /** Where a new one is written, and about whom. */
  form: string;
  choices: string[];
  /** What its page shows, in this order; `user_details` has the labels. */
  facts: string[];
  /** The privilege to do what remains: to note the return, to answer a visitor. */
  update: string;
}

/** In the order of the tabs. */
export const GATE_KINDS: Record<GateKind, KindOfRecord> = {
  userEntry: {
    path: 'api/user_entry_logs',
    entryType: 'user_entry_log',
    load: 'getUserEntryList',
    list: 'user_entries',
    name: 'gate_management.user_entry',
    none: 'gate_management.no_user_entry',
    noTable: 'gate_reports.no_user_entry_table_data',
    noGraph: 'gate_reports.no_user_entry_graph_data',
    icon: 'assets/icon/icon-userentry.svg',
    form: '/user-entry',
    choices: ['employee', 'student'],
    facts: ['date', 'timeIn', 'userType', 'batchOrDepartment', 'entryType', 'note', 'temperature'],
    update: 'update',
  },
  gatePass: {
    path: 'api/gate_passes',
    entryType: 'gate_pass',
    load: 'getGatePassList',
    list: 'gate_passes',
    name: 'gate_management.gate_pass',
    none: 'gate_management.no_gate_pass',
    noTable: 'gate_reports.no_gate_pass_table_data',
    noGraph: 'gate_reports.no_gate_pass_graph_data',
    icon: 'assets/icon/icon-gatepass.svg',
    form: '/gate-pass',
    choices: ['employee', 'student'],
    facts: [
      'date',
      'timeOut',
      'timeIn',
      'userType',
      'batchOrDepartment',
      'entryType',
      'twoWay',
      'temperature',
      'allowedTime',
      'reason',
      'status',
    ],
    update: 'update',
  },
  userVisit: {
    path: 'api/visitor_records',
    entryType: 'visitor_record',
    load: 'getUserVisitList',
    list: 'visitor_records',
    name: 'gate_management.user_visit',
    none: 'gate_management.no_user_visit',
    noTable: 'gate_reports.no_user_visit_table_data',
    noGraph: 'gate_reports.no_user_visit_graph_data',
    icon: 'assets/icon/icon-uservisit.svg',
    form: '/user-visit',
    choices: ['visitor', 'parent'],
    facts: [
      'date',
      'timeIn',
      'visitorType',
      'visitee',
      'visitorContactNo',
      'reason',
      'temperature',
      'status',
      'visitorPhotoUrl',
    ],
    update: 'update_status',
  },
};

export const gateKinds = Object.keys(GATE_KINDS) as GateKind[];

/**
 * Whom a record is about; nobody, if the school has deleted the person since. That of a visit is about
 * the visitor: the user in it is the one who is visited.
 */
export function nameOn(kind: GateKind, record: GateRecord): string | undefined {
  const { userName, userDeleted, visitorName, visitorDeleted } = record;
  if (kind === 'userVisit') return visitorDeleted ? undefined : visitorName;
  return userDeleted ? undefined : userName;
}

/** Records with their days, in the order of the list; those of a day stand together, wherever a page ended. */
export function byDay(records: GateRecord[]): [day: string, records: GateRecord[]][] {
  const days = new Map<string, GateRecord[]>();
  for (const record of records) {
    const day = record.date ? dayText(record.date) : '';
    if (!days.has(day)) days.set(day, []);
    days.get(day)!.push(record);
  }
  return [...days];
}
