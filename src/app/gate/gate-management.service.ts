import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';
import type { GateFormSchema } from './forms/fields';

/** The rights of the user for a kind of record. Examples of actions: "index", "show", "create", "destroy". */
export interface Privileges {
  actions?: string[] | null;
  show_reports?: unknown;
}

type ListName = 'user_entries' | 'gate_passes' | 'visitor_records';
export type GateListReply = Reply & {
  [list in ListName]?: object[] | null;
} & { pagination?: { total_page?: number } | null; privileges?: Privileges | null };

export interface GateDetailsReply extends Reply {
  data?: object | null;
  privileges?: Privileges | null;
}

/** The parameters for a page of a list. A filter needs both days. */
export type GateQuery = { start_date: string; end_date: string; page: number } | { page: number };

/** The filter of a report. Empty values are not sent. */
export interface ReportQuery {
  entry_type: string;
  date_range: string;
  start_date: string;
  end_date: string;
}

export interface TableReply extends Reply {
  /** The records of one page, ten at most. */
  data?: object[] | null;
  pagination?: { total_records?: number } | null;
}

/** The number of records by day. */
export interface GraphReply extends Reply {
  data?: { dates?: string[] | null; entry_count?: number[] | null } | null;
}

export interface SchemaReply extends Reply {
  schema?: GateFormSchema | null;
}

export interface EmployeeRecord {
  employee_department_id?: Id | null;
  employee_department_name?: string;
  employee_number?: string;
}

export interface Guardian {
  id: Id;
  guardian_name: string;
}

/** `otp_secret` identifies the code that the server has sent to a phone. */
interface OtpReply extends Reply {
  mobile_otp?: { otp_secret: string };
}

/** Loads and saves the records of the gate, and finds people for them. */
@Service()
export class GateManagementService {
  private readonly http = inject(HttpClient);

  getUserEntryList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/user_entry_logs'), { params });
  }

  getGatePassList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/gate_passes'), { params });
  }

  getUserVisitList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/visitor_records'), { params });
  }

  /** `path` comes from `recordPath`. */
  getDetails(path: string): Observable<GateDetailsReply> {
    return this.http.get<GateDetailsReply>(urlOf(path));
  }

  deleteEntry(path: string): Observable<Reply> {
    return this.http.delete<Reply>(urlOf(path));
  }

  /** Saves the time when the person with a pass returned. */
  updateGatePass(id: Id, { timeIn, twoWay }: { timeIn: string; twoWay?: unknown }) {
    return this.http.put<Reply>(urlOf(recordPath('api/gate_passes', id)!), {
      gate_passes: { time_in: timeIn, two_way: twoWay },
    });
  }

  /** Approves or denies a visit. */
  manualApproval(id: Id, status: 'approved' | 'denied'): Observable<Reply> {
    const url = urlOf(`${recordPath('api/visitor_records', id)}/update_status`);
    return this.http.patch<Reply>(url, {}, { params: { status } });
  }

  /** This and the next two requests load the fields of the form for a new record. */
  getUserEntry(): Observable<SchemaReply> {
    return this.http.get<SchemaReply>(urlOf('api/user_entry_logs/new'));
  }

  getGatePass(): Observable<SchemaReply> {
    return this.http.get<SchemaReply>(urlOf('api/gate_passes/new'));
  }

  getUserVisit(visitor_type: string): Observable<SchemaReply> {
    return this.http.get<SchemaReply>(urlOf('api/visitor_records/new'), {
      params: { visitor_type },
    });
  }

  createUserEntry(user_entry_logs: object): Observable<Reply> {
    return this.http.post<Reply>(urlOf('api/user_entry_logs'), { user_entry_logs });
  }

  createGatePasss(gate_passes: object): Observable<Reply> {
    return this.http.post<Reply>(urlOf('api/gate_passes'), { gate_passes });
  }

  createUserVisit(visitor_records: object): Observable<Reply> {
    return this.http.post<Reply>(urlOf('api/visitor_records'), { visitor_records });
  }

  /** The name is always sent. Empty filters are not sent. */
  getStudents({
    student_name,
    ...filters
  }: Record<'student_name' | 'admission_no' | 'batch_id', string>) {
    return this.http.get<Reply & { student?: object[] | null }>(urlOf('api/students'), {
      params: { student_name, ...withoutEmpty(filters) },
    });
  }

  getEmployees({
    employee_name,
    ...filters
  }: Record<'employee_name' | 'employee_no' | 'department_id', string>) {
    return this.http.get<Reply & { employees?: EmployeeRecord[] | null }>(urlOf('api/employees'), {
      params: { employee_name, ...withoutEmpty(filters) },
    });
  }

  loadAllDepartment() {
    return this.http.get<Reply & { departments?: { name: string }[] | null }>(
      urlOf('api/departments'),
    );
  }

  /** `student_id` is the `id` of the student, not the `userId`. */
  getGuardian(student_id: Id) {
    return this.http.get<Reply & { guardians?: Guardian[] | null }>(urlOf('api/guardians'), {
      params: { student_id },
    });
  }

  getTableData({ page, ...query }: ReportQuery & { page: number; username: string }) {
    return this.http.get<TableReply>(urlOf('api/gate_management/reports'), {
      params: { page, ...withoutEmpty(query) },
    });
  }

  getGraphData(query: ReportQuery): Observable<GraphReply> {
    return this.http.get<GraphReply>(urlOf('api/gate_management/statistics'), {
      params: withoutEmpty({ ...query }),
    });
  }

  /** Sends a code to the phone of a visitor. The secret in the reply identifies this code. */
  sendOtp(mobile_number: string): Observable<OtpReply> {
    return this.postOtp('send_visitor_otp', { mobile_number });
  }

  resendOtp(mobile_number: string, otp_secret: string): Observable<OtpReply> {
    return this.postOtp('resend_visitor_otp', { mobile_number, otp_secret });
  }

  verifyOtp(mobile_number: string, otp_secret: string, otp_value: string): Observable<Reply> {
    return this.postOtp('verify_visitor_otp', { mobile_number, otp_secret, otp_value });
  }

  private postOtp(step: string, params: Record<string, string>): Observable<OtpReply> {
    return this.http.post<OtpReply>(urlOf(`api/visitor_otp/${step}`), {}, { params });
  }
}

const withoutEmpty = (params: Record<string, string>) =>
  Object.fromEntries(Object.entries(params).filter(([, value]) => value));

const urlOf = (path: string) => AppSettings.APP_API_URL + path;

/** The path of a record. Undefined for ids that would change the path, such as "..": a push can send any id. */
export function recordPath(path: string, id: Id | undefined): string | undefined {
  const text = String(id ?? '').trim();
  return ['', '.', '..'].includes(text) ? undefined : `${path}/${encodeURIComponent(text)}`;
}
