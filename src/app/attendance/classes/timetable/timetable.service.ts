import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../../core/http/reply';
import { Id } from '../../../core/models/model';
import { AppSettings } from '../../../core/settings/app-settings';

/** `Timetable` wraps the records in `timetable_data`. There is one for each day. */
export type TimetableReply = Reply & { timetable_data?: object[] | null };

/** Loads timetables and subjects. */
@Service()
export class TimetableService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  /** Loads the lessons of the employee, or of the student's class. */
  loadTimetables(): Observable<TimetableReply> {
    return this.http.get<TimetableReply>(`${this.url}/timetables.json`);
  }

  loadClassTimetables(batch_id: Id): Observable<TimetableReply> {
    return this.http.get<TimetableReply>(`${this.url}/timetables.json`, { params: { batch_id } });
  }

  /** `Subject` wraps the records in `subjects`. */
  loadSubjects(studentId: Id): Observable<Reply & { subjects?: object[] | null }> {
    return this.http.get<Reply>(
      `${this.url}/students/${encodeURIComponent(studentId)}/subjects.json`,
    );
  }
}
