import { computed, signal, WritableSignal } from '@angular/core';
import { map, Observable, switchMap, tap } from 'rxjs';
import { assertSuccess, Reply } from '../core/http/reply';
import { Id } from '../core/models/model';

/**
 * What a teacher marks in one register, until it is saved. A save sends everybody, and colleagues may
 * have marked somebody since the page was opened: whom this teacher has not touched goes out as the
 * server has him by then. `itemOf` tells how a student is saved: marks that were taken back change nothing.
 */
export class Marks<Row extends { id: Id }> {
  private readonly shown: WritableSignal<Row[]>;
  private readonly held: WritableSignal<Row[]>;
  readonly rows = computed(() => this.shown());
  private readonly touched = computed(() => {
    const held = new Map(this.held().map((row) => [row.id, this.textOf(row)]));
    return new Set(
      this.rows().flatMap((row) => (held.get(row.id) === this.textOf(row) ? [] : [row.id])),
    );
  });
  readonly changed = computed(() => this.touched().size > 0);

  constructor(
    loaded: Row[],
    private readonly itemOf: (row: Row) => object,
  ) {
    this.shown = signal(loaded);
    this.held = signal(loaded);
  }

  update(change: (rows: Row[]) => Row[]): void {
    this.shown.update(change);
  }

  change(changed: Row): void {
    this.update((rows) => rows.map((row) => (row.id === changed.id ? changed : row)));
  }

  /** Where the newest register can't be had, nothing is sent. */
  save(newest: Observable<Row[]>, send: (rows: Row[]) => Observable<Reply>): Observable<unknown> {
    return newest.pipe(
      tap((rows) => this.takeIn(rows)),
      switchMap(() => {
        const sent = this.rows();
        return send(sent).pipe(
          map(assertSuccess),
          tap(() => this.held.set(sent)),
        );
      }),
    );
  }

  private takeIn(newest: Row[]): void {
    const now = new Map(newest.map((row) => [row.id, row]));
    const touched = this.touched();
    this.update((rows) =>
      rows.map((row) => (touched.has(row.id) ? row : (now.get(row.id) ?? row))),
    );
    this.held.update((rows) => rows.map((row) => now.get(row.id) ?? row));
  }

  private textOf(row: Row): string {
    return JSON.stringify(this.itemOf(row));
  }
}
