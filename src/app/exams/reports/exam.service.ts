import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';

export interface StudentBatch {
  id: Id;
  full_name: string;
}

export interface ExamReportEntry {
  report_name: string;
  pdf_link?: { url?: string; session_id?: string } | null;
}

export interface ExamReportSection {
  section?: string | null;
  report?: ExamReportEntry[] | null;
}

export type StudentBatchesReply = Reply & {
  current_batch?: string;
  current_batch_id?: Id;
  student_batches?: StudentBatch[] | null;
};

export type ExamReportsReply = Reply & {
  exam_reports?: ExamReportSection[] | null;
  overall_reports?: ExamReportEntry[] | null;
};

/** Loads the classes of the signed-in student, and the exam reports for each class. */
@Service()
export class ExamService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  loadBatches(): Observable<StudentBatchesReply> {
    return this.http.get<Reply>(`${this.url}/students/all_batches`);
  }

  loadReports(batch_id: Id): Observable<ExamReportsReply> {
    return this.http.get<Reply>(`${this.url}/exams/student_reports`, { params: { batch_id } });
  }
}
