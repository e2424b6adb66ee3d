import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id, Model } from '../core/models/model';
import { BatchTimetable } from '../core/school/batch';
import { AppSettings } from '../core/settings/app-settings';

/** A day on which a student was absent, from a daily register. */
export interface StudentAbsence {
  attendance_date: string;
  reason?: string | null;
  forenoon?: boolean | null;
  afternoon?: boolean | null;
}

type AbsencesReply = Reply & {
  absents?: StudentAbsence[] | null;
  /** With a register for each lesson: the days on which the student missed lessons. */
  leave_dates?: object[] | null;
};

/** The attendance, today's timetable and the number of subjects of a student. */
export class StudentClass extends Model {
  declare attendances?: { percentage?: Id | null } | null;
  declare timetables?: BatchTimetable | null;
  declare totalSubjects?: number;

  constructor(reply?: object) {
    super(reply);
    if (this.timetables) this.timetables = new BatchTimetable(this.timetables);
  }
}

/** Loads the class and the attendance of a student, for the student and their guardians. */
@Service()
export class StudentService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  /** `StudentClass` wraps the reply. */
  studentClass(): Observable<Reply> {
    return this.http.get<Reply>(`${this.url}/students/batch`);
  }

  /** Loads the student's attendance in this school year. */
  studentOverall(student_id: Id): Observable<Reply> {
    return this.http.get<Reply>(`${this.url}/student_attendances/reports.json`, {
      params: { student_id },
    });
  }

  /** Loads the days or lessons that the student missed in a range of days. */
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
