import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { GraphData } from './charts';
import { DateRange } from './ranges';

// Replies for statistics and reports, with the server's field names.

/** Statistics of a day: for students and classes, or for employees and departments. */
export interface AttendanceStatistics {
  batch_count?: Id;
  department_count?: Id;
  students_count?: Id;
  employees_count?: Id;
  absent_count?: Id;
  late_count?: Id;
  /** The number for today, even in statistics of another day. */
  todays_absentees?: Id;
}

export type AttendanceReply = Reply & { data?: { statistics?: AttendanceStatistics } | null };

export interface ReportPagination {
  total_records?: number;
  total_pages?: number;
  per_page?: number;
}

/** An absent student with the missed session, or an absent employee with the type of leave. */
export interface Absentee {
  admission_no?: string;
  student_name?: string;
  session?: string;
  batch_name?: string;
  employee_name?: string;
  department_name?: string;
  leave_type?: string;
  attendance_type?: string;
}

export interface AttendanceReportReply extends Reply {
  data?: Absentee[] | null;
  statistics?: AttendanceStatistics;
  pagination?: ReportPagination;
}

export interface FeeGraphReply extends Reply {
  data?: { graph_data?: GraphData; statistics?: { total_collected?: Id } } | null;
  current_financial_year?: DateRange;
}

export interface Payer {
  id: Id;
  admission_no?: string;
  full_name?: string;
  batch_name?: string;
}

export interface PayersReply extends Reply {
  data?: { student?: Payer | null }[] | null;
  fee_collected?: Id;
  pagination?: ReportPagination;
}

export interface PaymentsReply extends Reply {
  data?: { id: Id; fee_collection_name: string; transaction_date: string; amount: Id }[] | null;
  student?: Payer;
  pagination?: ReportPagination;
}

export interface IncomeGraphReply extends Reply {
  data?: {
    graph_data?: GraphData;
    statistics?: { total_income?: Id; total_expense?: Id };
  } | null;
  current_financial_year?: DateRange;
}

/** The id "null" means all accounts. It is never sent. */
export interface FeeAccount {
  id: Id;
  name: string;
}

/** The income or the expenses of a category. */
export interface FinanceCategory {
  id: Id;
  category_name: string;
  amount: Id;
}

export interface IncomeReportReply extends Reply {
  data?: { income_list?: FinanceCategory[] | null; expense_list?: FinanceCategory[] | null } | null;
  statistics?: { total_income?: Id; total_expense?: Id };
}

export interface AdmissionsGraphReply extends Reply {
  data?: {
    graph_data?: GraphData;
    statistics?: { enquiries_total?: Id; applicants_total?: Id; admissions_total?: Id };
  } | null;
  current_academic_year?: DateRange;
}

/** A person with an enquiry, an application or an admission. */
export interface Candidate {
  id: Id;
  full_name: string;
  registration_course?: { course?: { course_name?: string } | null } | null;
  /** New enquiries have no stage, and new applications have no status. */
  applicant_enquiry_stage?: { name?: string } | null;
  application_status?: { name?: string } | null;
  admission_no?: string;
  course_name?: string;
  batch_name?: string;
}

export interface CandidatesReply extends Reply {
  data?: Candidate[] | null;
  pagination?: ReportPagination;
}
