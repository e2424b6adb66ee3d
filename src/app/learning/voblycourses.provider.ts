import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { ChangesInFlight } from '../core/http/changes-in-flight';
import { Refusal, Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { VoblyAuthProvider } from '../core/user/vobly-auth.provider';
import { VoteKind } from './contributions';
import { Progress } from './topics';

/** The text of a post, a reply or a note. */
export interface Text {
  body: string;
}

export interface ProgressReply {
  topic?: { percent?: number | null; progress_status?: string } | null;
}

/** Sends the requests to the learning service. Its addresses call a lecture a "topic". */
@Service()
export class VoblycoursesProvider {
  private readonly http = inject(HttpClient);
  private readonly auth = inject(VoblyAuthProvider);
  /** The keys are the ids of the notes. */
  private readonly noteChanges = new ChangesInFlight();

  getCourses(kind: 'teaching' | 'learning') {
    return this.get([kind]);
  }
  getCourseConfig(course: Id) {
    return this.auth
      .asLearner(() =>
        this.http.get<object | null>(this.address([course]), { params: { mode: 'config' } }),
      )
      .pipe(map(assertAccepted));
  }
  getCourseInfoDetails(course: Id) {
    return this.get([course, 'details']);
  }
  getCourseDetails(course: Id) {
    return this.get([course, 'topics']);
  }

  /** Returns the address of a lecture's page, or a message that explains why there is none. */
  getTopicDetails(course: Id, lecture: Id) {
    return this.get<{ url?: string; message?: string } | null>([
      course,
      'topics',
      lecture,
      'embed',
    ]);
  }
  getEmbedData(path: string): Observable<string> {
    return this.auth.asLearner(() =>
      this.http.get(this.auth.address + path, {
        params: { format: 'html' },
        responseType: 'text',
      }),
    );
  }
  addComplete(course: Id, lecture: Id, body: { status: Progress }) {
    return this.post<ProgressReply | null>([course, 'topics', lecture, 'update_progress'], body);
  }
  /** `content` is a list with the address of the video. If there is no video, it is a text. */
  getDownloads(course: Id, lecture: Id) {
    return this.get<{ content?: { file?: string }[] | string } | null>([
      course,
      'topics',
      lecture,
      'downloadable',
    ]);
  }

  getPost(course: Id, lecture: Id, page: number) {
    return this.get([course, 'topics', lecture, 'posts'], { page });
  }
  getPostById(course: Id, lecture: Id, post: Id) {
    return this.get([course, 'topics', lecture, 'posts', post]);
  }
  addPost(course: Id, lecture: Id, body: Text) {
    return this.post([course, 'topics', lecture, 'posts'], body);
  }
  deletePost(course: Id, lecture: Id, post: Id) {
    return this.delete([course, 'topics', lecture, 'posts', post]);
  }
  postVote(course: Id, lecture: Id, post: Id, body: { type: VoteKind }) {
    return this.post([course, 'topics', lecture, 'posts', post, 'vote'], body);
  }

  addComments(course: Id, lecture: Id, post: Id, body: Text) {
    return this.post([course, 'topics', lecture, 'posts', post, 'comments'], body);
  }
  deleteComment(course: Id, lecture: Id, post: Id, comment: Id) {
    return this.delete([course, 'topics', lecture, 'posts', post, 'comments', comment]);
  }
  commentVote(course: Id, lecture: Id, post: Id, comment: Id, body: { type: VoteKind }) {
    return this.post([course, 'topics', lecture, 'posts', post, 'comments', comment, 'vote'], body);
  }

  getNote(course: Id, lecture: Id, page: number) {
    return this.get([course, 'topics', lecture, 'notes'], { page });
  }
  /** Loads a note after the changes in flight. */
  getNoteById(course: Id, lecture: Id, note: Id) {
    const request = this.get([course, 'topics', lecture, 'notes', note]);
    return this.noteChanges.afterChanges(note, request);
  }
  addNote(course: Id, lecture: Id, body: Text) {
    return this.post([course, 'topics', lecture, 'notes'], body);
  }
  editNote(course: Id, lecture: Id, note: Id, body: Text) {
    const request = this.send('PUT', [course, 'topics', lecture, 'notes', note], { body });
    return this.noteChanges.whileChanging(note, request);
  }
  deleteNote(course: Id, lecture: Id, note: Id) {
    const request = this.delete([course, 'topics', lecture, 'notes', note]);
    return this.noteChanges.whileChanging(note, request);
  }

  geUploads(course: Id, lecture: Id, page: number) {
    return this.get([course, 'topics', lecture, 'resources'], { page });
  }

  private get<Answer = object | null>(path: Id[], params = {}): Observable<Answer> {
    return this.send('GET', path, { params });
  }

  private post<Answer = object | null>(path: Id[], body: object): Observable<Answer> {
    return this.send('POST', path, { body });
  }

  private delete(path: Id[]): Observable<object | null> {
    return this.send('DELETE', path);
  }

  private send<Answer = object | null>(
    method: string,
    path: Id[],
    { body, params }: { body?: object; params?: object } = {},
  ): Observable<Answer> {
    return this.auth
      .asLearner(() =>
        this.http.request<Answer>(method, this.address(path), {
          body,
          params: { ...params, format: 'json' },
        }),
      )
      .pipe(map(assertAccepted));
  }

  private address(path: Id[]): string {
    return [`${this.auth.address}api/v3/courses`, ...path.map(encodeURIComponent)].join('/');
  }
}

/** The service can refuse with status 200. The reply then has `errors`. */
function assertAccepted<Answer>(reply: Answer): Answer {
  if ((reply as { errors?: unknown } | null)?.errors) throw new Refusal(reply as Reply);
  return reply;
}
