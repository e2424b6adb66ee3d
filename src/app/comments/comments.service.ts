import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';

/** A comment, or a reply to one, as the server sends it. */
export interface CommentRecord {
  id: Id;
  user: string;
  created_at: string;
  /** HTML. The app also shows its line breaks. */
  body: string;
  /** Contains "destroy" if the user may delete the comment. */
  privileges?: string[];
  replies_present?: boolean;
  replies_count?: number;
}

/** A new comment or reply. For a reply, `comment_id` is the id of the comment that it belongs to. */
export interface NewComment {
  body: string;
  is_reply: boolean;
  comment_section_id: Id;
  comment_id: Id;
}

/** Comments and their replies. A record that has comments contains the id of its comment section. */
@Service()
export class CommentsService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/comments`;

  loadComments(
    comment_section_id: Id,
    page: number,
  ): Observable<Reply & { comments?: CommentRecord[] | null }> {
    return this.http.get<Reply & { comments?: CommentRecord[] | null }>(this.url, {
      params: { comment_section_id, page },
    });
  }

  addComment(comment: NewComment): Observable<Reply> {
    return this.http.post<Reply>(this.url, { comment });
  }

  loadReplies(id: Id): Observable<Reply & { replies?: CommentRecord[] | null }> {
    return this.http.get<Reply & { replies?: CommentRecord[] | null }>(`${this.url}/replies`, {
      params: { id },
    });
  }

  deleteCommentOrReply(id: Id): Observable<Reply> {
    return this.http.delete<Reply>(`${this.url}/${encodeURIComponent(id)}`);
  }
}

export const mayDelete = ({ privileges }: CommentRecord): boolean =>
  !!privileges?.includes('destroy');
