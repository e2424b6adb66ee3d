import { dayText } from '../core/dates/dates';
import { Id, Model } from '../core/models/model';
import { Texts } from '../core/texts/texts.service';

export type GateKind = 'userEntry' | 'gatePass' | 'userVisit';

/** An entry, a pass or a visit. Records in lists and reports have only some of these fields. */
export class GateRecord extends Model {
  declare id: Id;
  declare date?: string;
  declare userName?: string;
  declare userDeleted?: boolean;
  declare visitorName?: string;
  declare visitorDeleted?: boolean;
  declare userType?: string;
  declare visitorType?: string;
  /** The employee whom the visitor wants to see. Only reports contain the `employeeNumber`. */
  declare visitee?: string;
  declare employeeNumber?: string;
  declare batchOrDepartment?: string;
  declare timeIn?: string;
  declare timeOut?: string;
  declare status?: string;
  declare twoWay?: unknown;
  declare visitorPhotoUrl?: string;
  declare visitorPhotoFileName?: string;
  /** The fields of these objects keep the server's names. */
  declare additionalDetails?: AdditionalDetail[] | null;
}

/** The type of a person or visitor, in the user's language. The server sends it in English: "Student". */
export const typeText = (texts: Texts, type: string | undefined): string | undefined =>
  type && texts.get(`gate_management.${type.toLowerCase()}`, null, type);

/** A field that the school has added to its forms. */
export interface AdditionalDetail {
  label: string;
  type: string;
  value?: unknown;
  options?: Record<string, string> | null;
}

interface KindOfRecord {
  /** The path of the list. `recordPath` adds the id of a record. */
  path: string;
  /** The name of this kind in requests for reports. */
  entryType: string;
  /** The service method that loads the list, and the name of the list in the reply. */
  listMethod: 'getUserEntryList' | 'getGatePassList' | 'getUserVisitList';
  listName: 'user_entries' | 'gate_passes' | 'visitor_records';
  /** The text keys of the name, and of the messages for an empty list and for empty reports. */
  name: string;
  emptyListText: string;
  emptyTableText: string;
  emptyGraphText: string;
  icon: string;
  /** The route of the form for a new record, and the types of people that it can be about. */
  formRoute: string;
  personTypes: string[];
  /** The fields on the page of a record, in this order. The texts in `user_details` are their labels. */
  facts: string[];
  /** The right to record the return for a pass, or to approve and deny a visit. */
  updateAction: string;
}

/** The kinds of records, in the order of their tabs. */
export const GATE_KINDS: Record<GateKind, KindOfRecord> = {
  userEntry: {
    path: 'api/user_entry_logs',
    entryType: 'user_entry_log',
    listMethod: 'getUserEntryList',
    listName: 'user_entries',
    name: 'gate_management.user_entry',
    emptyListText: 'gate_management.no_user_entry',
    emptyTableText: 'gate_reports.no_user_entry_table_data',
    emptyGraphText: 'gate_reports.no_user_entry_graph_data',
    icon: 'assets/icon/icon-userentry.svg',
    formRoute: '/user-entry',
    personTypes: ['employee', 'student'],
    facts: ['date', 'timeIn', 'userType', 'batchOrDepartment', 'entryType', 'note', 'temperature'],
    updateAction: 'update',
  },
  gatePass: {
    path: 'api/gate_passes',
    entryType: 'gate_pass',
    listMethod: 'getGatePassList',
    listName: 'gate_passes',
    name: 'gate_management.gate_pass',
    emptyListText: 'gate_management.no_gate_pass',
    emptyTableText: 'gate_reports.no_gate_pass_table_data',
    emptyGraphText: 'gate_reports.no_gate_pass_graph_data',
    icon: 'assets/icon/icon-gatepass.svg',
    formRoute: '/gate-pass',
    personTypes: ['employee', 'student'],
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
    updateAction: 'update',
  },
  userVisit: {
    path: 'api/visitor_records',
    entryType: 'visitor_record',
    listMethod: 'getUserVisitList',
    listName: 'visitor_records',
    name: 'gate_management.user_visit',
    emptyListText: 'gate_management.no_user_visit',
    emptyTableText: 'gate_reports.no_user_visit_table_data',
    emptyGraphText: 'gate_reports.no_user_visit_graph_data',
    icon: 'assets/icon/icon-uservisit.svg',
    formRoute: '/user-visit',
    personTypes: ['visitor', 'parent'],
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
    updateAction: 'update_status',
  },
};

export const gateKinds = Object.keys(GATE_KINDS) as GateKind[];

/**
 * The name of the person who comes or goes. Undefined if the school has deleted this person. In a
 * visit, this is the visitor: `userName` is the employee whom they visit.
 */
export function personNameOf(kind: GateKind, record: GateRecord): string | undefined {
  const { userName, userDeleted, visitorName, visitorDeleted } = record;
  if (kind === 'userVisit') return visitorDeleted ? undefined : visitorName;
  return userDeleted ? undefined : userName;
}

/** Groups records by day, and keeps their order. The records of a day may come from two pages of the list. */
export function groupByDay(records: GateRecord[]): [day: string, records: GateRecord[]][] {
  const days = new Map<string, GateRecord[]>();
  for (const record of records) {
    const day = record.date ? dayText(record.date) : '';
    if (!days.has(day)) days.set(day, []);
    days.get(day)!.push(record);
  }
  return [...days];
}
