import { computed, signal, WritableSignal } from '@angular/core';
import { map, Observable, switchMap, tap } from 'rxjs';
import { afterLostReply, assertSuccess, Reply } from '../core/http/reply';
import { Id } from '../core/models/model';

/**
 * The marks of one register, with the changes that are not saved yet. A save sends all students. For
 * students that the teacher hasn't changed, it sends the newest marks from the server, because
 * colleagues may have marked them in the meantime. `itemOf` returns a student's entry in the request.
 * If the teacher undoes a change, this entry is the same as before, and the student is unchanged.
 *
 * If the reply to a save gets lost, nobody knows what the server has stored. The students that were changed
 * then stay changed until a save succeeds, whatever their marks are.
 */
export class Marks<Row extends { id: Id }> {
  private readonly currentRows: WritableSignal<Row[]>;
  private readonly savedRows: WritableSignal<Row[]>;
  readonly rows = computed(() => this.currentRows());
  /** The students whose changes were in a save without a reply. */
  private readonly unconfirmedIds = signal<ReadonlySet<Id>>(new Set());
  private readonly changedIds = computed(() => {
    const savedItems = new Map(this.savedRows().map((row) => [row.id, this.itemText(row)]));
    const changedRows = this.rows().filter((row) => savedItems.get(row.id) !== this.itemText(row));
    return new Set([...this.unconfirmedIds(), ...changedRows.map(({ id }) => id)]);
  });
  readonly changed = computed(() => this.changedIds().size > 0);

  constructor(
    loaded: Row[],
    private readonly itemOf: (row: Row) => object,
  ) {
    this.currentRows = signal(loaded);
    this.savedRows = signal(loaded);
  }

  update(change: (rows: Row[]) => Row[]): void {
    this.currentRows.update(change);
  }

  change(changed: Row): void {
    this.update((rows) => rows.map((row) => (row.id === changed.id ? changed : row)));
  }

  /** Sends nothing if `newest`, the register on the server, can't be loaded. */
  save(newest: Observable<Row[]>, send: (rows: Row[]) => Observable<Reply>): Observable<unknown> {
    return newest.pipe(
      tap((rows) => this.merge(rows)),
      switchMap(() => {
        const sent = this.rows();
        const changedIds = this.changedIds();
        return send(sent).pipe(
          map(assertSuccess),
          afterLostReply(() => this.unconfirmedIds.set(changedIds)),
          tap(() => {
            this.savedRows.set(sent);
            this.unconfirmedIds.set(new Set());
          }),
        );
      }),
    );
  }

  private merge(newest: Row[]): void {
    const newestById = new Map(newest.map((row) => [row.id, row]));
    const changedIds = this.changedIds();
    this.update((rows) =>
      rows.map((row) => (changedIds.has(row.id) ? row : (newestById.get(row.id) ?? row))),
    );
    this.savedRows.update((rows) => rows.map((row) => newestById.get(row.id) ?? row));
  }

  private itemText(row: Row): string {
    return JSON.stringify(this.itemOf(row));
  }
}
