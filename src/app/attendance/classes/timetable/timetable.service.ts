import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AppSettings } from '../../../core/settings/app-settings';

/** `timetable_data` are the records of `Timetable`, a day each. */
export type TimetableReply = Reply & { timetable_data?: object[] | null };

/** What is taught when, and to whom. */
@Service()
export class TimetableService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  /** The user's own: an employee's lessons, or those of the student's class. */
  loadTimetables(): Observable<TimetableReply> {
    return this.http.get<TimetableReply>(`${this.url}/timetables.json`);
  }

  loadClassTimetables(batch_id: Id): Observable<TimetableReply> {
    return this.http.get<TimetableReply>(`${this.url}/timetables.json`, { params: { batch_id } });
  }

  /** `subjects` are the records of `Subject`. */
  loadSubjects(studentId: Id): Observable<Reply & { subjects?: object[] | null }> {
    return this.http.get<Reply>(
      `${this.url}/students/${encodeURIComponent(studentId)}/subjects.json`,
    );
  }
}
