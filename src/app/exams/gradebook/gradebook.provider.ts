import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { ChangesInFlight } from '../../core/http/changes-in-flight';
import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';
import { AssessmentMark } from './mark-records';
import { MarkPostingEntry } from './mark-posting-entry';

/** The reply to an action. `status` is the new state, or the reason for a refusal. */
export interface Outcome extends Reply {
  result?: { success?: boolean | number; status?: string };
}

/** The gradebook's requests. `examMode` is the mode of the assessment's group, such as "subject_exam". */
@Service()
export class GradebookProvider {
  private readonly http = inject(HttpClient);
  /** The keys are the ids of the assessments. */
  private readonly changes = new ChangesInFlight();

  getCourseList(academic_year_id: Id, page: number): Observable<Reply> {
    return this.get('assessment_groups/courses', { academic_year_id, page });
  }

  getExams(course_id: Id, academic_year_id: Id): Observable<Reply> {
    return this.get('assessment_groups/', { course_id, academic_year_id });
  }

  getExamById(groupId: Id, course_id: Id, academic_year_id: Id): Observable<Reply> {
    const path = `assessment_groups/${groupId}/assessments`;
    return this.get(path, { course_id, academic_year_id });
  }

  getDerivedExamById(groupId: Id, course_id: Id, academic_year_id: Id): Observable<Reply> {
    const path = `assessment_groups/${groupId}/derived_exam_groups`;
    return this.get(path, { course_id, academic_year_id });
  }

  /** Starts to calculate the derived marks of a class. */
  derivedExam(groupId: Id, batch_id: Id): Observable<Outcome> {
    return this.post(`assessment_groups/${groupId}/calculate`, { batch_id });
  }

  /** Loads the marks of an assessment, after the changes in flight. */
  getStudents(assessment_id: Id, examMode: string): Observable<Reply> {
    const request = this.get('assessment_marks/', { assessment_id, assessment_type: examMode });
    return this.changes.afterChanges(assessment_id, request);
  }

  saveStudentMarks(
    assessment_id: Id,
    examMode: string,
    student_id: Id,
    assessment_marks_attributes: (MarkPostingEntry | AssessmentMark)[],
  ): Observable<Reply> {
    const request = this.post(
      'assessment_marks/',
      { assessment_id, assessment_type: examMode, student_id },
      { assessment: { assessment_marks_attributes } },
    );
    return this.changes.whileChanging(assessment_id, request);
  }

  submitStudentMarks(assessmentId: Id, examMode: string): Observable<Outcome> {
    const request = this.post(`assessments/${assessmentId}/submission`, {
      assessment_type: examMode,
    });
    return this.changes.whileChanging(assessmentId, request);
  }

  private get(path: string, params: Record<string, Id>): Observable<Reply> {
    return this.http.get<Reply>(`${AppSettings.APP_API_URL}api/${path}`, { params });
  }

  private post(path: string, params: Record<string, Id>, body: object = {}): Observable<Outcome> {
    return this.http.post<Outcome>(`${AppSettings.APP_API_URL}api/${path}`, body, { params });
  }
}
