import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id, Model } from '../core/models/model';
import { BatchTimetable } from '../core/school/batch';
import { AppSettings } from '../core/settings/app-settings';

/** A day of a daily register on which a student was away. */
export interface StudentAbsence {
  attendance_date: string;
  reason?: string | null;
  forenoon?: boolean | null;
  afternoon?: boolean | null;
}

type AbsencesReply = Reply & {
  absents?: StudentAbsence[] | null;
  /** With a register for each lesson: the days on which he missed some. */
  leave_dates?: object[] | null;
};

/** What a student's class holds for him today. */
export class StudentClass extends Model {
  /** Per cent. */
  declare attendances?: { percentage?: Id | null } | null;
  declare timetables?: BatchTimetable | null;
  declare totalSubjects?: number;

  constructor(reply?: object) {
    super(reply);
    if (this.timetables) this.timetables = new BatchTimetable(this.timetables);
  }
}

/** A student's own class and attendance. */
@Service()
export class StudentService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  /** The reply is the record of `StudentClass`. */
  studentClass(): Observable<Reply> {
    return this.http.get<Reply>(`${this.url}/students/batch`);
  }

  /** His attendance since the year began. */
  studentOverall(student_id: Id): Observable<Reply> {
    return this.http.get<Reply>(`${this.url}/student_attendances/reports.json`, {
      params: { student_id },
    });
  }

  /** The days or lessons that he missed in a range. */
  studentAttendancesDetails(
    student_id: Id,
    startDate?: string | null,
    endDate?: string | null,
  ): Observable<AbsencesReply> {
    const params = {
      student_id,
      start_date: startDate ?? '2014-12-01',
      end_date: endDate ?? '2017-05-01',
    };
    return this.http.get<AbsencesReply>(`${this.url}/student_attendances/reports.json`, { params });
  }
}
