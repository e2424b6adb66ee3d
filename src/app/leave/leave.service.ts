import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { AttachmentFile } from '../core/files/attachment-file';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';

export interface LeaveReply extends Reply {
  employee_leave: object;
  description?: string | null;
}

export interface LeavesReply extends Reply {
  employee_leaves?: object[] | null;
  pagination?: { last_page?: number } | null;
}

/** The reply to an application or a decision. Its texts may contain HTML. */
export interface DecisionReply extends Reply {
  description?: string | null;
  reasons?: string[] | null;
}

export interface LeaveApplication {
  isMultiple: boolean;
  isHalfDay: boolean;
  startDate: string;
  endDate: string;
  leaveType: string;
  reason: string;
  halfDayType: string;
  attachments: readonly AttachmentFile[];
}

/**
 * Leave of employees. `employeeId` is the signed-in employee. For the details of another employee's
 * application, and for decisions on it, it is the applicant.
 */
@Service()
export class LeaveService {
  private readonly http = inject(HttpClient);

  loadEmployeeLeaveList(employeeId: Id): Observable<LeavesReply> {
    return this.http.get<LeavesReply>(urlOf(employeeId));
  }

  loadLeaveOverview(employeeId: Id): Observable<LeaveReply> {
    return this.http.get<LeaveReply>(urlOf(employeeId, 'overview'));
  }

  /** `markedAsAbsent` is needed because an absence and an application can have the same id. */
  leaveStatus(employeeId: Id, leaveId: Id, markedAsAbsent?: boolean): Observable<LeaveReply> {
    return this.http.get<LeaveReply>(urlOf(employeeId, leaveId), {
      params: { marked_as_absent: !!markedAsAbsent },
    });
  }

  withdrawLeaveApplication(employeeId: Id, leaveId: Id): Observable<Reply> {
    return this.http.delete<Reply>(urlOf(employeeId, leaveId));
  }

  applyLeave(employeeId: Id, application: LeaveApplication): Observable<DecisionReply> {
    return this.http.post<DecisionReply>(
      urlOf(employeeId),
      { attachments: application.attachments.map(({ record }) => record) },
      {
        params: {
          is_multiple: application.isMultiple,
          is_half_day: application.isHalfDay,
          start_date: application.startDate,
          end_date: application.endDate,
          employee_leave_type_id: application.leaveType,
          reason: application.reason,
          half_day_type: application.halfDayType,
        },
      },
    );
  }

  loadPendingLeaveApplication(employeeId: Id, page: number): Observable<LeavesReply> {
    return this.http.get<LeavesReply>(urlOf(employeeId, 'pending_leave_applications'), {
      params: { page },
    });
  }

  loadPastLeaveApplication(employeeId: Id, page: number): Observable<LeavesReply> {
    return this.http.get<LeavesReply>(urlOf(employeeId, 'past_leave_applications'), {
      params: { page },
    });
  }

  /** `lossOfPay` are the unpaid days. If they are undefined, the server decides. */
  approveLeaveApplication(
    employeeId: Id,
    leaveId: Id,
    remarks: string,
    lossOfPay?: string[],
  ): Observable<DecisionReply> {
    return this.http.post<DecisionReply>(
      `${urlOf(employeeId, leaveId)}/approve_leave`,
      {},
      { params: { remarks, ...(lossOfPay && { dates: lossOfPay.join(',') }) } },
    );
  }

  denyLeaveApplication(employeeId: Id, leaveId: Id, remarks: string): Observable<DecisionReply> {
    return this.http.post<DecisionReply>(
      `${urlOf(employeeId, leaveId)}/deny_leave`,
      {},
      { params: { remarks } },
    );
  }
}

const urlOf = (employeeId: Id, ...path: Id[]) =>
  `${AppSettings.APP_API_URL}api/employees/${[employeeId, 'leaves', ...path].map(encodeURIComponent).join('/')}`;
