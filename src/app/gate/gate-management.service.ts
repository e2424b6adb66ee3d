import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';
import type { GateFormSchema } from './forms/fields';

/** What the signed-in user may do with a kind of record: "index", "show", "create", "destroy", … */
export interface Privileges {
  actions?: string[] | null;
  show_reports?: unknown;
}

type Records = 'user_entries' | 'gate_passes' | 'visitor_records';
export type GateListReply = Reply & {
  [list in Records]?: object[] | null;
} & { pagination?: { total_page?: number } | null; privileges?: Privileges | null };

export interface GateDetailsReply extends Reply {
  data?: object | null;
  privileges?: Privileges | null;
}

/** A page of a list; both days are sent, or none. */
export type GateQuery = { start_date: string; end_date: string; page: number } | { page: number };

/** Which records a report is about; what is empty does not narrow it. */
export interface ReportQuery {
  entry_type: string;
  date_range: string;
  start_date: string;
  end_date: string;
}

export interface TableReply extends Reply {
  /** Of the page that was asked for, ten at most. */
  data?: object[] | null;
  pagination?: { total_records?: number } | null;
}

/** How many records each day has. */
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

/** Names the code that is under way to a telephone. */
interface OtpReply extends Reply {
  mobile_otp?: { otp_secret: string };
}

/** Everything about the gate that the school server answers. */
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

  /** `path` is a `recordPath`. */
  getDetails(path: string): Observable<GateDetailsReply> {
    return this.http.get<GateDetailsReply>(urlOf(path));
  }

  deleteEntry(path: string): Observable<Reply> {
    return this.http.delete<Reply>(urlOf(path));
  }

  /** Notes when somebody with a pass came back. */
  updateGatePass(id: Id, { timeIn, twoWay }: { timeIn: string; twoWay?: unknown }) {
    return this.http.put<Reply>(urlOf(recordPath('api/gate_passes', id)!), {
      gate_passes: { time_in: timeIn, two_way: twoWay },
    });
  }

  /** Answers a visitor. */
  manualApproval(id: Id, status: 'approved' | 'denied'): Observable<Reply> {
    const url = urlOf(`${recordPath('api/visitor_records', id)}/update_status`);
    return this.http.patch<Reply>(url, {}, { params: { status } });
  }

  /** The form for a new record; so do the next two. */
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

  /** What is empty does not narrow the search. */
  getStudents({
    student_name,
    ...narrower
  }: Record<'student_name' | 'admission_no' | 'batch_id', string>) {
    return this.http.get<Reply & { student?: object[] | null }>(urlOf('api/students'), {
      params: { student_name, ...filled(narrower) },
    });
  }

  getEmployees({
    employee_name,
    ...narrower
  }: Record<'employee_name' | 'employee_no' | 'department_id', string>) {
    return this.http.get<Reply & { employees?: EmployeeRecord[] | null }>(urlOf('api/employees'), {
      params: { employee_name, ...filled(narrower) },
    });
  }

  loadAllDepartment() {
    return this.http.get<Reply & { departments?: { name: string }[] | null }>(
      urlOf('api/departments'),
    );
  }

  /** `student_id` is the student's own id, not that of his login. */
  getGuardian(student_id: Id) {
    return this.http.get<Reply & { guardians?: Guardian[] | null }>(urlOf('api/guardians'), {
      params: { student_id },
    });
  }

  getTableData({ page, ...query }: ReportQuery & { page: number; username: string }) {
    return this.http.get<TableReply>(urlOf('api/gate_management/reports'), {
      params: { page, ...filled(query) },
    });
  }

  getGraphData(query: ReportQuery): Observable<GraphReply> {
    return this.http.get<GraphReply>(urlOf('api/gate_management/statistics'), {
      params: filled({ ...query }),
    });
  }

  /** Sends a code to a visitor's telephone. The secret in the reply stands for it. */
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

const filled = (params: Record<string, string>) =>
  Object.fromEntries(Object.entries(params).filter(([, value]) => value));

const urlOf = (path: string) => AppSettings.APP_API_URL + path;

/** The path of one record. Its id may come from a push: nothing for one that would lead elsewhere. */
export function recordPath(path: string, id: Id | undefined): string | undefined {
  const text = String(id ?? '').trim();
  return ['', '.', '..'].includes(text) ? undefined : `${path}/${encodeURIComponent(text)}`;
}
