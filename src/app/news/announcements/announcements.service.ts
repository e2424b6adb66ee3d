import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';

/** The school's announcements and their comments. */
@Service()
export class AnnouncementsService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/news`;

  loadAnnouncements(page: number): Observable<Reply & { news?: object[] }> {
    return this.http.get<Reply & { news?: object[] }>(`${this.url}.json`, { params: { page } });
  }

  loadAnnouncementDetails(id: Id): Observable<Reply & { news: object }> {
    return this.http.get<Reply & { news: object }>(`${this.url}/${encodeURIComponent(id)}.json`);
  }

  addComment(id: Id, text: string): Observable<Reply> {
    return this.http.post<Reply>(`${this.url}/${encodeURIComponent(id)}/add_comment.json`, [], {
      params: { content: text },
    });
  }

  deleteComment(id: Id, commentId: Id): Observable<Reply | null> {
    return this.http.delete<Reply | null>(
      `${this.url}/${encodeURIComponent(id)}/delete_comment.json`,
      {
        params: { comment_id: commentId },
      },
    );
  }
}
