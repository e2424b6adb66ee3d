import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { catchError, map, Observable, of, switchMap, tap } from 'rxjs';
import { CommonService } from '../../../core/feedback/common.service';
import { assertData, assertSuccessFlag } from '../../../core/http/reply';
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
  readonly submission = new Submission();

  markType(tapped: string): void {
    const former = this.row();
    const type = former.type === tapped ? PRESENT : tapped;
    const unmarked = { ...former, type: PRESENT, attendanceId: null };
    /** What the server holds, as far as is known. */
    let held: AttendanceRow = former;
    const request = this.deleteRecord(former).pipe(
      tap(() => (held = unmarked)),
      switchMap(() => (type === PRESENT ? of(unmarked) : this.store({ ...former, type }))),
      tap(() => this.tell('mark_attendance.marked_as', { type: this.texts.get(wordOf(type)) })),
      catchError(() => {
        this.tell('mark_attendance.failed_for');
        this.row.set(held);
        return this.loadAnew(held);
      }),
    );
    this.tapped.set(tapped);
    this.row.set({ ...former, type });
    this.submission.send(request).subscribe((row) => this.row.set(row));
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
        switchMap(({ attendance }) =>
          attendance ? of({ ...row, attendanceId: attendance.id }) : this.loadAnew(row),
        ),
      );
  }

  /** This student alone: others may be under way. */
  private loadAnew(held: AttendanceRow): Observable<AttendanceRow> {
    const { batch, date, subjectId, classTimingId } = this.register();
    return this.service.loadPeriodAttendanceOnNew(batch.id, date, subjectId, classTimingId).pipe(
      map((reply) => registerOf(reply).rows.find(({ id }) => id === held.id) ?? held),
      catchError(() => of(held)),
    );
  }

  private tell(text: string, values = {}): void {
    const { name, admissionNumber: number } = this.row();
    void this.common.presentToast(this.texts.get(text, { name, number, ...values }), 2000);
  }
}
