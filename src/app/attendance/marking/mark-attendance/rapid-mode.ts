import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { catchError, map, Observable, of, switchMap, tap } from 'rxjs';
import { CommonService } from '../../../core/feedback/common.service';
import { assertData, assertSuccessFlag, Outdated } from '../../../core/http/reply';
import { Submission } from '../../../core/loading/submission';
import { Texts } from '../../../core/texts/texts.service';
import { AttendanceRegisterType, AttendanceType, wordOf } from '../../attendance';
import { AttendanceService } from '../../attendance.service';
import { MarkAttendanceState } from '../../page-states';
import { AttendanceRow, registerOf } from './register';
import { StudentMark } from './student-mark';

const { PRESENT } = AttendanceType;

/** A student whose marks are stored with each tap. */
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

  readonly data = input.required<AttendanceRow>();
  /** The class, the day and the lesson. */
  readonly register = input.required<MarkAttendanceState>();
  readonly isCustomAttendanceEnabled = input(false);

  readonly row = linkedSignal(() => this.data());
  readonly tapped = signal('');
  /** What was tapped last has not been saved. */
  readonly isUnsaved = signal(false);
  readonly submission = new Submission();

  markType(tapped: string): void {
    const former = this.row();
    const type = former.type === tapped ? PRESENT : tapped;
    /** What the server holds, as far as is known. */
    let held = former;
    const requests = this.deleteRecord(former).pipe(
      tap(() => (held = { ...former, type: PRESENT, attendanceId: null })),
      switchMap(() => (type === PRESENT ? of(held) : this.store({ ...former, type }))),
    );
    const marking = this.service.whileMarking(requests, ...this.lesson()).pipe(
      // Without its number, a mark can't be taken back.
      switchMap((row) => (row.attendanceId || type === PRESENT ? of(row) : this.lookUp(row))),
      // The mark may have arrived, and its answer got lost.
      catchError((error) => unlessOutdated(error, this.lookUp(held))),
      tap((row) => {
        const isSaved = row.type === type;
        this.isUnsaved.set(!isSaved);
        if (isSaved) this.tell('mark_attendance.marked_as', { type: this.texts.get(wordOf(type)) });
        else this.tell('mark_attendance.failed_for');
      }),
    );
    this.tapped.set(tapped);
    this.isUnsaved.set(false);
    this.row.set({ ...former, type });
    this.submission.send(marking).subscribe((row) => this.row.set(row));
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

  /** How the server has this student; `known` where it can't be asked. */
  private lookUp(known: AttendanceRow): Observable<AttendanceRow> {
    return this.service.lookIntoRegister(...this.lesson()).pipe(
      map((reply) => registerOf(reply).rows.find(({ id }) => id === known.id) ?? known),
      catchError((error) => unlessOutdated(error, of(known))),
    );
  }

  private lesson() {
    const { batch, date, subjectId, classTimingId } = this.register();
    return [batch.id, date, subjectId, classTimingId] as const;
  }

  private tell(text: string, values = {}): void {
    const { name, admissionNumber: number } = this.row();
    void this.common.presentToast(this.texts.get(text, { name, number, ...values }), 2000);
  }
}

/** By then, somebody else may be signed in, whom it doesn't concern. */
function unlessOutdated<Row>(error: unknown, otherwise: Observable<Row>): Observable<Row> {
  if (error instanceof Outdated) throw error;
  return otherwise;
}
