import { BehaviorSubject, defer, finalize, first, Observable, switchMap } from 'rxjs';
import { Id, sameId } from '../models/model';

/**
 * Lets requests that load a record wait until the user's changes to it have ended. Otherwise, the reply may lack
 * a change, and the next one would undo it. Put it into a service, because the user may leave the page during
 * a change and open it again:
 *
 *     private readonly changes = new ChangesInFlight();
 *
 *     this.changes.whileChanging(id, this.http.put(…));
 *     this.changes.afterChanges(id, this.http.get(…));
 */
export class ChangesInFlight {
  private readonly changes = new BehaviorSubject<readonly { key: Id }[]>([]);

  whileChanging<Answer>(key: Id, requests: Observable<Answer>): Observable<Answer> {
    return defer(() => {
      const change = { key };
      this.changes.next([...this.changes.value, change]);
      return requests.pipe(
        finalize(() => this.changes.next(this.changes.value.filter((other) => other !== change))),
      );
    });
  }

  afterChanges<Answer>(key: Id, request: Observable<Answer>): Observable<Answer> {
    return this.changes.pipe(
      first((changes) => !changes.some((change) => sameId(change.key, key))),
      switchMap(() => request),
    );
  }
}
