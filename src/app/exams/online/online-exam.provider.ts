import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';

/** An exam that students take on a web page of the school. */
export interface OnlineExam {
  id: Id;
  name: string;
  start_date?: string | null;
  end_date?: string | null;
  /** In minutes. 0 means no limit. */
  maximum_time?: number | null;
  pass_percentage?: Id | null;
}

export type GeneralInstructions = Partial<
  Record<'instruction_note' | `instruction_${1 | 2 | 3 | 4 | 5}`, string | null>
>;

export type OnlineExamDetailsReply = Reply & {
  /** A refusal with 404 means that the exam does not exist. */
  status?: number;
  blocked?: unknown;
  exam?: OnlineExam;
  general_instructions?: GeneralInstructions | null;
  /** The address contains the school, the student and the exam, because the web page gets no token. */
  exam_start_url?: string;
};

/** An exam that the student has taken. */
export interface OnlineExamResult {
  id: Id;
  exam_name: string;
  start_time?: string | null;
  total_score?: Id | null;
  max_marks?: Id | null;
  answers_evaluated?: boolean;
  /** Only valid after the answers are evaluated. */
  is_passed?: boolean;
}

export type AttendedExamsReply = Reply & {
  blocked?: unknown;
  result?: OnlineExamResult[] | null;
};

export interface AnswerSheetExamDetails extends Omit<OnlineExamResult, 'id'> {
  attendee_name: string;
  batch_name?: string | null;
  attended_on?: string | null;
  end_time?: string | null;
}

export interface AnswerSheetQuestion {
  question_number: number;
  mark?: number | null;
  /** The app can't show questions and answers with other formats. */
  question_format?: 'objective_single_answer' | 'descriptive' | (string & {});
  question_text?: string | null;
  answer_options?: { id: number; option: string }[] | null;
  /** The ids of the chosen options, or the text of the student. */
  answer?: number[] | string | null;
  correct_answer?: number[] | null;
  marks_obtained?: number | null;
}

export type AnswerSheetReply = Reply & {
  exam_details?: AnswerSheetExamDetails;
  pagination?: { question_per_page?: number; total_pages?: number } | null;
  questions?: AnswerSheetQuestion[] | null;
};

/** Loads the online exams of the signed-in student, and the results. */
@Service()
export class OnlineExamProvider {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api`;

  getOnlineExams(): Observable<Reply & { exams?: OnlineExam[] | null }> {
    return this.http.get<Reply>(`${this.url}/online_exams`);
  }

  getExamDetails(id: Id): Observable<OnlineExamDetailsReply> {
    return this.http.get<Reply>(`${this.url}/online_exams/${encodeURIComponent(id)}`);
  }

  getAttendedExams(): Observable<AttendedExamsReply> {
    return this.http.get<Reply>(`${this.url}/online_student_exam_result/view_results`);
  }

  getAnswersheet(resultId: Id, page = 1): Observable<AnswerSheetReply> {
    const id = encodeURIComponent(resultId);
    return this.http.get<Reply>(`${this.url}/online_student_exam_result/${id}/view_answersheet`, {
      params: { page },
    });
  }
}
