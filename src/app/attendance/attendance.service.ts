import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { BehaviorSubject, defer, finalize, first, Observable, switchMap, tap } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';

type Maybe<Value> = Value | null | undefined;

/** A mark that the school has given a name, or a meaning of its own. */
export interface AttendanceLabel {
  id: Id;
  attendance_type: string;
}

/** What stands in the register for a student who was away or late. */
export interface AttendanceRecord {
  id: Id;
  reason?: string | null;
  forenoon?: boolean | null;
  afternoon?: boolean | null;
  /** Without one, the student was absent. */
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
  /** Whether students can be marked late. Servers write one name or the other. */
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

/** `periods` are the records of `AttendancePeriod`. */
export type PeriodsReply = Reply & {
  periods?: object[] | null;
  date?: string | null;
  is_alternate_admin?: unknown;
};

/** The older lists: the reply is the record of `StudentAttendanceList`. */
export type AttendanceListReply = Reply & { batch_name?: string; students?: object[] | null };

/**
 * The registers of the school's classes. A class has one for each day or, with a subject and its
 * hour (`classTimingId`), for each lesson. Dates may have a time behind them: it is cut off.
 */
@Service()
export class AttendanceService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/student_attendances`;
  private readonly urlWithSlash = `${AppSettings.APP_API_URL}/api/student_attendances`;

  /** Of the last list that was loaded. */
  private customAttendanceLabels: AttendanceLabel[] = [];

  /** The registers in which single students are being marked, once for each of them. */
  private readonly marking = new BehaviorSubject<readonly string[]>([]);

  loadWorkingDays(
    batchId: Id,
    start_date?: string,
    end_date?: string,
  ): Observable<Reply & { academic_days?: object[] | null }> {
    return this.http.get<Reply>(
      `${AppSettings.APP_API_URL}api/batches/${encodeURIComponent(batchId)}/academic_days`,
      { params: chain({ start_date, end_date }) },
    );
  }

  /** Everybody of a class on a day, in the older form. */
  loadAttendanceOn(batch_id: Id, date: string): Observable<AttendanceListReply> {
    return this.http.get<Reply>(`${this.url}/batch_students_attendance_list`, {
      params: { verify_eligibility: true, ...chain({ batch_id, date }) },
    });
  }

  /** The same of a lesson. */
  loadPeriodAttendanceOn(
    batch_id: Id,
    date: string,
    subject_id: Id,
    class_timing_id: Id,
  ): Observable<AttendanceListReply> {
    return this.http.get<Reply>(`${this.url}/batch_students_attendance_list`, {
      params: {
        verify_eligibility: true,
        class_timing_id,
        ...chain({ batch_id, date, subject_id }),
      },
    });
  }

  /** A register, to mark it. */
  loadPeriodAttendanceOnNew(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<RegisterReply> {
    return this.loadRegister<RegisterReply>(this.url, {
      ...TO_MARK,
      ...registerOf(batch_id, date, subject_id, class_timing_id),
      ...given({ sort_order }),
    }).pipe(this.keepLabels());
  }

  /** What a register holds right now, whoever is being marked in it. */
  lookIntoRegister(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
  ): Observable<RegisterReply> {
    return this.http.get<RegisterReply>(`${this.url}/attendance_list`, {
      params: { ...TO_MARK, ...registerOf(batch_id, date, subject_id, class_timing_id) },
      timeout: 5_000,
    });
  }

  /** A register, to read it: whole, or only who is marked with a label. */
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
      ...registerOf(batch_id, date, subject_id, class_timing_id),
      ...given({ attendance_label_id: date && attendance_label_id, sort_order }),
    }).pipe(this.keepLabels());
  }

  /** Who was away or late, and whose family has been told. */
  loadAttendanceNotificationStatus(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
  ): Observable<NotificationStatusReply> {
    return this.loadRegister(this.urlWithSlash, {
      type: 'notification_status',
      ...registerOf(batch_id, date, subject_id, class_timing_id),
    });
  }

  /** The lessons of a class on a day with their absentees. */
  loadPeriodsOn(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<PeriodsReply> {
    return this.http.get<PeriodsReply>(`${this.url}/batch_subject_attendances`, {
      params: {
        reports: false,
        ...given({ batch_id, date: dayOf(date), subject_id, sort_order }),
      },
    });
  }

  /** The lessons of a class on a day, to mark them. */
  loadPeriodsOnDate(
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    sort_order?: Maybe<string>,
  ): Observable<PeriodsReply> {
    return this.http.get<PeriodsReply>(`${this.url}/batch_subject_attendances`, {
      params: given({ batch_id, subject_id, date, sort_order }),
    });
  }

  /** Replaces a whole register. */
  markAttendance(register: object): Observable<Reply> {
    return this.http.post<Reply>(`${this.url}/update_attendances`, register);
  }

  /** Marks one student. */
  markAttendanceRapid(record: object): Observable<Reply & { attendance?: { id: Id } | null }> {
    return this.http.post<Reply>(`${this.url}/rapid_attendance`, record, SOON);
  }

  deleteAttendanceRapid(id: Id): Observable<Reply | null> {
    return this.http.delete<Reply | null>(`${this.urlWithSlash}/${encodeURIComponent(id)}`, SOON);
  }

  /** Tells the families of those records. */
  sendAttendanceNotification(ids: Id[] = []): Observable<Reply> {
    return this.http.patch<Reply>(`${this.urlWithSlash}/send_notification`, {
      attendance_ids: ids.join(','),
    });
  }

  /** Null where the school has no label for it. */
  getCustomAttendanceLabelIdFromType(type: string): Id | null {
    return this.customAttendanceLabels.find((one) => one.attendance_type === type)?.id ?? null;
  }

  /**
   * Marks one student by some requests. Who asks for this register meanwhile gets it afterwards: one
   * without the mark would undo it when it is saved.
   */
  whileMarking<Answer>(
    requests: Observable<Answer>,
    batch_id: Id,
    date: string,
    subject_id?: Maybe<Id>,
    class_timing_id?: Maybe<Id>,
  ): Observable<Answer> {
    const name = nameOf(registerOf(batch_id, date, subject_id, class_timing_id));
    return defer(() => {
      this.marking.next([...this.marking.value, name]);
      return requests.pipe(
        finalize(() => {
          const done = this.marking.value.indexOf(name);
          this.marking.next(this.marking.value.filter((_, at) => at !== done));
        }),
      );
    });
  }

  private loadRegister<Answer extends Reply>(url: string, params: Params): Observable<Answer> {
    return this.marking.pipe(
      first((names) => !names.includes(nameOf(params))),
      switchMap(() => this.http.get<Answer>(`${url}/attendance_list`, { params })),
    );
  }

  private keepLabels<Answer extends Reply & { attendance_labels?: AttendanceLabel[] | null }>() {
    return tap((reply: Answer) => {
      if (reply.success === true) this.customAttendanceLabels = reply.attendance_labels ?? [];
    });
  }
}

type Params = Record<string, Id | boolean>;

/** Who marks a student with one tap waits for nothing else. */
const SOON = { timeout: 15_000 };

const TO_MARK = { type: 'students_and_attendance', verify_eligibility: true, absentees: true };

const dayOf = (date: string) => date.split('T')[0];

/** Leaves out what is missing. */
const given = (params: Record<string, Maybe<Id>>) =>
  Object.fromEntries(Object.entries(params).filter(([, value]) => value)) as Params;

/** Leaves out what is missing and all that stands behind it: a subject means nothing without its day. */
function chain(params: Record<string, Maybe<Id>>): Params {
  const entries = Object.entries(params);
  const end = entries.findIndex(([, value]) => !value);
  return given(Object.fromEntries(end < 0 ? entries : entries.slice(0, end)));
}

const registerOf = (
  batch_id: Id,
  date: string,
  subject_id?: Maybe<Id>,
  class_timing_id?: Maybe<Id>,
): Params => chain({ batch_id, date: dayOf(date), subject_id, class_timing_id });

const nameOf = ({ batch_id, date, subject_id, class_timing_id }: Params): string =>
  [batch_id, date, subject_id, class_timing_id].join('/');
