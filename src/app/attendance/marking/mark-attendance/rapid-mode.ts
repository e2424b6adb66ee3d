import { Component, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  EMPTY,
  exhaustMap,
  first,
  interval,
  map,
  Observable,
  of,
  Subscription,
  switchMap,
  tap,
} from 'rxjs';
import { CommonService } from '../../../core/feedback/common.service';
import { assertData, assertSuccessFlag, mayBeStored, Outdated } from '../../../core/http/reply';
import { Submission } from '../../../core/loading/submission';
import { Texts } from '../../../core/texts/texts.service';
import { AttendanceRegisterType, AttendanceType, wordOf } from '../../attendance';
import { AttendanceService } from '../../attendance.service';
import { MarkAttendanceState } from '../../page-states';
import { AttendanceRow, registerOf } from './register';
import { StudentMark } from './student-mark';

const { PRESENT } = AttendanceType;

/** The pause between two attempts to load a mark that is unknown, in milliseconds. */
const PAUSE = 5_000;
/** The timeout of each attempt. */
const TIMEOUT = 5_000;

/** A student in rapid mode. Each tap saves the mark. */
@Component({
  selector: 'rapid-mode',
  imports: [StudentMark],
  template: `
    <student-mark
      [row]="row()"
      [type]="row().type"
      [isCustomAttendanceEnabled]="isCustomAttendanceEnabled()"
      [busy]="submission.sending() ? tapped() : undefined"
      [isUnsaved]="isUnsaved()"
      (mark)="markType($event)"
    />
  `,
})
export class RapidMode {
  private readonly service = inject(AttendanceService);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);
  private readonly destroyRef = inject(DestroyRef);

  readonly data = input.required<AttendanceRow>();
  /** The class, the day and the lesson. */
  readonly register = input.required<MarkAttendanceState>();
  readonly isCustomAttendanceEnabled = input(false);

  readonly row = linkedSignal(() => this.data());
  readonly tapped = signal('');
  /** The last tap could not be saved. */
  readonly isUnsaved = signal(false);
  /** Nobody knows the student's mark on the server: the tap failed, and the mark could not be loaded. */
  readonly isUnknown = signal(false);
  private laterLoad?: Subscription;
  readonly submission = new Submission();

  markType(tapped: string): void {
    const previous = this.row();
    const type = previous.type === tapped ? PRESENT : tapped;
    /** The last known state on the server. */
    let savedRow = previous;
    const requests = this.deleteRecord(previous).pipe(
      tap(() => (savedRow = { ...previous, type: PRESENT, attendanceId: null })),
      switchMap(() => (type === PRESENT ? of(savedRow) : this.store({ ...previous, type }))),
    );
    const marking = this.service.whileChanging(requests, ...this.lesson()).pipe(
      tap(() => this.isUnknown.set(false)),
      // The id is needed to delete the mark. If the reply lacks it, load it.
      switchMap((row) => (row.attendanceId || type === PRESENT ? of(row) : this.loadMark(row))),
      // The server may have saved the mark although its reply was lost.
      catchError((error) => unlessOutdated(error, this.loadMark(savedRow))),
      tap((row) => {
        const isSaved = row.type === type;
        this.isUnsaved.set(!isSaved);
        if (isSaved)
          this.showToast('mark_attendance.marked_as', { type: this.texts.get(wordOf(type)) });
        else this.showToast('mark_attendance.failed_for');
      }),
    );
    this.laterLoad?.unsubscribe();
    this.tapped.set(tapped);
    this.isUnsaved.set(false);
    this.row.set({ ...previous, type });
    this.submission.send(marking).subscribe((row) => {
      this.row.set(row);
      if (this.isUnknown()) this.loadMarkLater(row, type);
    });
  }

  /** Repeats the request until the server answers. Meanwhile, the teacher can mark other students. */
  private loadMarkLater(known: AttendanceRow, type: string): void {
    this.laterLoad = interval(PAUSE)
      .pipe(
        exhaustMap(() => this.loadMark(known)),
        first(() => !this.isUnknown()),
        // The account has changed.
        catchError(() => EMPTY),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((row) => {
        this.row.set(row);
        this.isUnsaved.set(row.type !== type);
      });
  }

  private deleteRecord({ attendanceId }: AttendanceRow): Observable<unknown> {
    if (!attendanceId) return of(null);
    return this.service
      .deleteAttendanceRapid(attendanceId)
      .pipe(map((reply) => assertData()(reply ?? {})));
  }

  private store(row: AttendanceRow): Observable<AttendanceRow> {
    const { batch, date, attendanceRegisterType, classTimingId, subjectId } = this.register();
    return this.service
      .markAttendanceRapid({
        student_id: row.id,
        batch_id: batch.id,
        month_date: date,
        ...(this.isCustomAttendanceEnabled() && {
          attendance_label_id: this.service.getCustomAttendanceLabelIdFromType(row.type),
        }),
        ...(attendanceRegisterType === AttendanceRegisterType.SUBJECT_WISE && {
          class_timing_id: classTimingId,
          subject_id: subjectId,
        }),
        ...(attendanceRegisterType === AttendanceRegisterType.DAILY && {
          forenoon: true,
          afternoon: true,
        }),
      })
      .pipe(
        map(assertSuccessFlag),
        map(({ attendance }) => ({ ...row, attendanceId: attendance?.id ?? null })),
      );
  }

  /**
   * Loads the student's current mark. Returns `known` if the request fails or the student isn't in the
   * reply.
   */
  private loadMark(known: AttendanceRow): Observable<AttendanceRow> {
    return this.service.loadRegisterNow(...this.lesson(), TIMEOUT).pipe(
      map((reply) => registerOf(reply).rows.find(({ id }) => id === known.id) ?? known),
      tap({
        next: () => this.isUnknown.set(false),
        // Without an answer, the mark stays unknown. A refusal is an answer, too.
        error: (error) => this.isUnknown.set(mayBeStored(error)),
      }),
      catchError((error) => unlessOutdated(error, of(known))),
    );
  }

  private lesson() {
    const { batch, date, subjectId, classTimingId } = this.register();
    return [batch.id, date, subjectId, classTimingId] as const;
  }

  private showToast(text: string, values = {}): void {
    const { name, admissionNumber: number } = this.row();
    void this.common.presentToast(this.texts.get(text, { name, number, ...values }), 2000);
  }
}

/** Continues with `fallback` after an error, unless the account has changed since the request. */
function unlessOutdated<Row>(error: unknown, fallback: Observable<Row>): Observable<Row> {
  if (error instanceof Outdated) throw error;
  return fallback;
}
