import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { ChangesInFlight } from '../core/http/changes-in-flight';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';

type Maybe<Value> = Value | null | undefined;

/** A label of the school for a type of mark, for example for "Late". */
export interface AttendanceLabel {
  id: Id;
  attendance_type: string;
}

/** The record of an absent or late student. Present students have none. */
export interface AttendanceRecord {
  id: Id;
  reason?: string | null;
  forenoon?: boolean | null;
  afternoon?: boolean | null;
  /** Without a label, the student was absent. */
  attendance_label?: { attendance_type: string } | null;
}

/** A student in a register. */
export interface RegisteredStudent {
  id: Id;
  full_name: string;
  admission_no?: string | null;
  roll_number?: string | null;
  attendance?: AttendanceRecord | null;
}

export type RegisterReply = Reply & {
  is_attendance_locked?: boolean;
  /** Students can be marked late. Servers use one of these two names. */
  is_custom_attendance_enable?: boolean;
  custome_attendance_enabled?: boolean;
  students?: RegisteredStudent[] | null;
};

export type ReportReply = Reply & {
  statistics?: { all?: Id } | null;
  students?: RegisteredStudent[] | null;
};

export type NotificationStatusReply = Reply & {
  attendances?:
    | (Pick<AttendanceRecord, 'id' | 'attendance_label'> & {
        student?: { full_name: string; admission_no?: string | null } | null;
        notification_sent?: boolean;
      })[]
    | null;
};

/** `AttendancePeriod` wraps the records in `periods`. */
export type PeriodsReply = Reply & {
  periods?: object[] | null;
  date?: string | null;
  is_alternate_admin?: unknown;
};

/** For the older register. `StudentAttendanceEntry` wraps the records in `students`. */
export type AttendanceListReply = Reply & { batch_name?: string; students?: object[] | null };

/**
 * Loads and saves attendance registers. A class has one register for each day, or one for each
 * lesson. A subject and its hour (`classTimingId`) identify a lesson.
 */
@Service()
export class AttendanceService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/student_attendances`;
  private readonly urlWithSlash = `${AppSettings.APP_API_URL}/api/student_attendances`;

  /** From the last register or report that was loaded. */
  private customAttendanceLabels: AttendanceLabel[] = [];

  private readonly changes = new ChangesInFlight();

  loadWorkingDays(
    batchId: Id,
    start_date?: string,
    end_date?: string,
  ): Observable<Reply & { academic_days?: object[] | null }> {
    return this.http.get<Reply>(
      `${AppSettings.APP_API_URL}api/batches/${encodeURIComponent(batchId)}/academic_days`,
      { params: upToFirstEmpty({ start_date, end_date }) },
    );
  }

  /** Loads the students of a class with their absences on a day, for the older register. */
  loadAttendanceOn(batch_id: Id, date: string): Observable<AttendanceListReply> {
    return this.loadOlderRegister(upToFirstEmpty({ batch_id, date }));
  }

  /** Loads the students of a lesson with their absences, for the older register. */
  loadPeriodAttendanceOn(
    batch_id: Id,
    date: string,
    subject_id: Id,
    class_timing_id: Id,
  ): Observable<AttendanceListReply> {
    return this.loadOlderRegister({
      class_timing_id,
      ...upToFirstEmpty({ batch_id, date, subject_id }),
    });
  }

  /** Loads a register to mark it, after the changes in flight: see `whileChanging`. */
  loadPeriodAttendanceOnNew(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<RegisterReply> {
    return this.loadRegister<RegisterReply>(this.url, {
      ...MARKING_PARAMS,
      ...registerParams(batch_id, date, subject_id, class_timing_id),
      ...withoutEmpty({ sort_order }),
    }).pipe(this.keepLabels());
  }

  /** Loads a register without waiting for changes in flight. */
  loadRegisterNow(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
    timeout?: number,
  ): Observable<RegisterReply> {
    return this.http.get<RegisterReply>(`${this.url}/attendance_list`, {
      params: { ...MARKING_PARAMS, ...registerParams(batch_id, date, subject_id, class_timing_id) },
      timeout,
    });
  }

  /** Loads a register to read it: all students, or only those with a label. */
  loadAttendanceReport(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
    attendance_label_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<ReportReply> {
    return this.loadRegister<ReportReply>(this.urlWithSlash, {
      type: 'student_reports',
      ...registerParams(batch_id, date, subject_id, class_timing_id),
      ...withoutEmpty({ attendance_label_id: date && attendance_label_id, sort_order }),
    }).pipe(this.keepLabels());
  }

  /** Loads the absent and late students, and whether their families were notified. */
  loadAttendanceNotificationStatus(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
  ): Observable<NotificationStatusReply> {
    return this.loadRegister(this.urlWithSlash, {
      type: 'notification_status',
      ...registerParams(batch_id, date, subject_id, class_timing_id),
    });
  }

  /** Loads the lessons of a class on a day, with the number of absentees. */
  loadPeriodsOn(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<PeriodsReply> {
    return this.http.get<PeriodsReply>(`${this.url}/batch_subject_attendances`, {
      params: {
        reports: false,
        ...withoutEmpty({ batch_id, date: withoutTime(date), subject_id, sort_order }),
      },
    });
  }

  /** Loads the lessons of a class on a day, to mark their attendance. */
  loadPeriodsOnDate(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<PeriodsReply> {
    return this.http.get<PeriodsReply>(`${this.url}/batch_subject_attendances`, {
      params: withoutEmpty({ batch_id, subject_id, date, sort_order }),
    });
  }

  /** Saves the marks of a whole register. */
  markAttendance(register: object): Observable<Reply> {
    return this.http.post<Reply>(`${this.url}/update_attendances`, register);
  }

  /** Marks one student. */
  markAttendanceRapid(record: object): Observable<Reply & { attendance?: { id: Id } | null }> {
    return this.http.post<Reply>(`${this.url}/rapid_attendance`, record, RAPID_TIMEOUT);
  }

  deleteAttendanceRapid(id: Id): Observable<Reply | null> {
    return this.http.delete<Reply | null>(
      `${this.urlWithSlash}/${encodeURIComponent(id)}`,
      RAPID_TIMEOUT,
    );
  }

  /** Notifies the families of the students in these records. */
  sendAttendanceNotification(ids: Id[] = []): Observable<Reply> {
    return this.http.patch<Reply>(`${this.urlWithSlash}/send_notification`, {
      attendance_ids: ids.join(','),
    });
  }

  /** Null if the school has no label for this type. */
  getCustomAttendanceLabelIdFromType(type: string): Id | null {
    return this.customAttendanceLabels.find((label) => label.attendance_type === type)?.id ?? null;
  }

  /**
   * Sends requests that change a register. Until they end, requests to load this register wait, also if the
   * teacher has left the page and opened it again: the reply might lack the new marks, and saving the register
   * would then delete them.
   */
  whileChanging<Answer>(
    requests: Observable<Answer>,
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
  ): Observable<Answer> {
    const params = registerParams(batch_id, date, subject_id, class_timing_id);
    return this.changes.whileChanging(keyOf(params), requests);
  }

  private loadRegister<Answer extends Reply>(url: string, params: Params): Observable<Answer> {
    const request = this.http.get<Answer>(`${url}/attendance_list`, { params });
    return this.changes.afterChanges(keyOf(params), request);
  }

  private loadOlderRegister(params: Params): Observable<AttendanceListReply> {
    const request = this.http.get<Reply>(`${this.url}/batch_students_attendance_list`, {
      params: { verify_eligibility: true, ...params },
    });
    return this.changes.afterChanges(keyOf(params), request);
  }

  private keepLabels<Answer extends Reply & { attendance_labels?: AttendanceLabel[] | null }>() {
    return tap((reply: Answer) => {
      if (reply.success === true) this.customAttendanceLabels = reply.attendance_labels ?? [];
    });
  }
}

type Params = Record<string, Id | boolean>;

/** In rapid mode, teachers wait for each mark. The default timeout of a minute is too long for them. */
const RAPID_TIMEOUT = { timeout: 15_000 };

const MARKING_PARAMS = {
  type: 'students_and_attendance',
  verify_eligibility: true,
  absentees: true,
};

const withoutTime = (date: string) => date.split('T')[0];

const withoutEmpty = (params: Record<string, Maybe<Id>>) =>
  Object.fromEntries(Object.entries(params).filter(([, value]) => value)) as Params;

/** Drops the first empty value and all values after it: a subject means nothing without a day. */
function upToFirstEmpty(params: Record<string, Maybe<Id>>): Params {
  const entries = Object.entries(params);
  const end = entries.findIndex(([, value]) => !value);
  return withoutEmpty(Object.fromEntries(end < 0 ? entries : entries.slice(0, end)));
}

const registerParams = (
  batch_id: Id,
  date: string,
  subject_id?: Maybe<Id>,
  class_timing_id?: Maybe<Id>,
): Params => upToFirstEmpty({ batch_id, date: withoutTime(date), subject_id, class_timing_id });

const keyOf = ({ batch_id, date, subject_id, class_timing_id }: Params): string =>
  [batch_id, withoutTime(String(date)), subject_id, class_timing_id].join('/');
