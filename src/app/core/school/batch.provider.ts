import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../http/reply';
import { Id } from '../models/model';
import { AppSettings } from '../settings/app-settings';

export interface CourseRecord {
  id: Id;
  course_name: string;
}

/** Create a `Batch` from each entry of `batches`. */
export type BatchesReply = Reply & {
  batches?: object[] | null;
  /** "Daily" if the classes take attendance once a day, "SubjectWise" if they take it in each lesson. */
  attendance_type?: string;
};

/** The absent students of a class, on a day or in a lesson. */
export type AbsenteesReply = Reply & {
  total_student_count?: Id;
  total_absentees?: Id;
  date?: string;
  batch_name?: string;
  students?: object[] | null;
};

/**
 * Loads courses, their classes (`batch` in names), and the subjects, students and attendance of a class:
 * `this.batches.loadBatchSubjects(batch.id).pipe(map(listOf('subjects')))`.
 */
@Service()
export class BatchProvider {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;
  private readonly attendanceUrl = `${this.url}/student_attendances`;

  loadCourseList() {
    return this.http.get<
      Reply & { courses?: CourseRecord[] | null; default_sorting_order?: string }
    >(`${this.url}/courses`);
  }

  /** The classes that the signed-in employee teaches. The first page is 1. */
  loadBatchList(page = 1): Observable<BatchesReply & { sort_order?: string }> {
    return this.http.get<BatchesReply>(`${this.url}/employees/batches`, { params: { page } });
  }

  /** All classes of the school, or of one course. */
  loadAllBatches(courseId?: Id): Observable<BatchesReply & { roll_no_enabled?: string }> {
    return this.http.get<BatchesReply>(`${AppSettings.APP_API_URL}/api/batches/`, {
      params: courseId ? { scope: 'all', course_id: courseId } : { scope: 'all' },
    });
  }

  /** Create a `Subject` from each entry of `subjects`. */
  loadBatchSubjects(batchId: Id | null): Observable<Reply & { subjects?: object[] | null }> {
    return this.http.get<Reply>(`${this.url}/batches/${pathOf(batchId)}/subjects.json`);
  }

  /** Create a `StudentData` from each entry of `students`. The first page is 0, but the second page is 2. */
  loadBatchStudents(batchId: Id, page = 0): Observable<Reply & { students?: object[] | null }> {
    return this.http.get<Reply>(`${this.url}/batches/${pathOf(batchId)}/students.json`, {
      params: { page },
    });
  }

  /** Create a `BatchAttendance` from the reply. */
  loadBatchAttendanceOverview(batchId: Id): Observable<Reply> {
    return this.http.get<Reply>(`${this.attendanceUrl}/batch_reports`, {
      params: { batch_id: batchId },
    });
  }

  /** The school days in a range of dates. Create a `BatchAttendanceDate` from each entry of `dates`. */
  loadBatchAttendance(
    batchId: Id,
    start_date: string,
    end_date?: string | null,
  ): Observable<Reply & { dates?: object[] | null }> {
    return this.http.get<Reply>(`${this.attendanceUrl}/batch_reports`, {
      params: { batch_id: batchId, start_date, ...(end_date && { end_date }) },
    });
  }

  loadBatchStudentsAttendanceListDay(batchId: Id, date: string): Observable<AbsenteesReply> {
    return this.http.get<AbsenteesReply>(`${this.attendanceUrl}/batch_students_attendance_list`, {
      params: { batch_id: batchId, date, absentees: true },
    });
  }

  loadBatchStudentsAttendanceListSubjects(
    batchId: Id,
    date: string,
    subjectId: Id,
    classTimingId: Id,
  ): Observable<AbsenteesReply> {
    return this.http.get<AbsenteesReply>(`${this.attendanceUrl}/batch_students_attendance_list`, {
      params: {
        batch_id: batchId,
        date,
        subject_id: subjectId,
        absentees: true,
        class_timing_id: classTimingId,
      },
    });
  }
}

const pathOf = (id: Id | null) => encodeURIComponent(String(id));
