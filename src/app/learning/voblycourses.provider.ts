import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Refusal, Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { VoblyAuthProvider } from '../core/user/vobly-auth.provider';

/** What somebody thinks of a post; "cancel" takes his vote back. */
export type Vote = 'up' | 'down' | 'cancel';

const JSON_REPLY = { format: 'json' };

/** The learning service. What it says against a text or a deletion stands in `errors`, also in a good reply. */
@Service()
export class VoblycoursesProvider {
  private readonly http = inject(HttpClient);
  private readonly auth = inject(VoblyAuthProvider);

  getCourses(kind: 'teaching' | 'learning'): Observable<object | null> {
    return this.get([kind]);
  }

  getCourseInfoDetails(course: Id): Observable<object | null> {
    return this.get([course, 'details']);
  }

  getCourseConfig(course: Id): Observable<object | null> {
    return this.http.get<object | null>(this.address([course]), { params: { mode: 'config' } });
  }

  getCourseDetails(course: Id): Observable<object | null> {
    return this.get([course, 'topics']);
  }

  private get<Answer = object | null>(path: Id[], params = {}): Observable<Answer> {
    return this.http
      .get<Answer>(this.address(path), { params: { ...params, ...JSON_REPLY } })
      .pipe(map(assertAccepted));
  }

  private address(path: Id[]): string {
    return [`${this.auth.address}api/v3/courses`, ...path.map(encodeURIComponent)].join('/');
  }
}

/** The service can refuse with status 200. */
function assertAccepted<Answer>(reply: Answer): Answer {
  if ((reply as { errors?: unknown } | null)?.errors) throw new Refusal(reply as Reply);
  return reply;
}
