import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';
import { DateRange } from './ranges';
import {
  AdmissionsGraphReply,
  AttendanceReply,
  AttendanceReportReply,
  CandidatesReply,
  FeeAccount,
  FeeGraphReply,
  IncomeGraphReply,
  IncomeReportReply,
  PayersReply,
  PaymentsReply,
} from './models';

/** Undefined parameters are not sent. */
export type Query = Record<string, Id | undefined>;

/** Loads the statistics and reports for the head of the school. */
@Service()
export class AdminReportsProvider {
  private readonly http = inject(HttpClient);

  studentAttendance(query: Query): Observable<AttendanceReply> {
    return this.get('analytics/student_attendance', { report_type: 'statistics', ...query });
  }

  employeeAttendance(query: Query): Observable<AttendanceReply> {
    return this.get('analytics/employee_attendance', { report_type: 'statistics', ...query });
  }

  departments(): Observable<Reply & { data?: { id: Id; name: string }[] | null }> {
    return this.get('employee_departments');
  }

  studentReports(query: Query): Observable<AttendanceReportReply> {
    const path = 'student_attendances/statistics_report';
    return this.get(path, { report_type: 'report', ...query });
  }

  employeeReports(query: Query): Observable<AttendanceReportReply> {
    const path = 'employee_attendances/statistics_report';
    return this.get(path, { report_type: 'report', ...query });
  }

  getFeeCollectionGraphData(query: Query): Observable<FeeGraphReply> {
    return this.get('analytics/fee_collected', { report_type: 'statistics', ...query });
  }

  getFeeCollectionReports(page: number, range: DateRange): Observable<PayersReply> {
    const path = 'finance_transactions/statistics_report';
    return this.get(path, { report_type: 'report', page, ...range });
  }

  getFeeCollectionReportStudentwise(
    page: number,
    range: DateRange,
    student_id: Id,
  ): Observable<PaymentsReply> {
    const path = 'finance_transactions/students_with_transactions';
    return this.get(path, { report_type: 'student_report', page, ...range, student_id });
  }

  incomeExpenseGraphData(query: Query): Observable<IncomeGraphReply> {
    return this.get('analytics/income_and_expenses', { report_type: 'statistics', ...query });
  }

  feeAccounts(): Observable<Reply & { data?: FeeAccount[] | null }> {
    return this.get('fee_accounts');
  }

  incomeExpenseReports(query: Query): Observable<IncomeReportReply> {
    const path = 'finance_transactions/income_and_expenses';
    return this.get(path, { report_type: 'report', ...query });
  }

  admissionsGraphData(query: Query): Observable<AdmissionsGraphReply> {
    const path = 'analytics/admissions_and_registrations';
    return this.get(path, { report_type: 'statistics', ...query });
  }

  enquiries(query: Query): Observable<CandidatesReply> {
    return this.get('applicant_enquiries', query);
  }

  applicants(query: Query): Observable<CandidatesReply> {
    return this.get('applicants', query);
  }

  admissions(query: Query): Observable<CandidatesReply> {
    return this.get('students', query);
  }

  /** Loads the options of a filter, for one school year if they depend on it. */
  filterList(path: string, academic_year_id?: Id): Observable<Reply> {
    return this.get(path, { academic_year_id });
  }

  private get<Answer extends Reply>(path: string, query: Query = {}): Observable<Answer> {
    const params = Object.fromEntries(
      Object.entries(query).filter((entry): entry is [string, Id] => entry[1] !== undefined),
    );
    return this.http.get<Answer>(`${AppSettings.APP_API_URL}api/${path}`, { params });
  }
}
