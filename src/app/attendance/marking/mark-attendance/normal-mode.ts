/*
 * Edits one row of the register without sending anything. A tap on a mark and a change of the
 * details both replace `data`, and as a two-way model it hands the new row to the parent.
 */
import { Component, computed, input, model } from '@angular/core';
import { AttendanceRegisterType, AttendanceType } from '../../attendance';
import { AbsenceDetails } from './absence-details';
import { afterTap, AttendanceRow, typeOf } from './register';
import { StudentMark } from './student-mark';

/** A student in normal mode. The marks are saved later, with the whole register. */
@Component({
  selector: 'normal-mode',
  imports: [AbsenceDetails, StudentMark],
  template: `
    <student-mark
      [row]="data()"
      [type]="type()"
      [isCustomAttendanceEnabled]="isCustomAttendanceEnabled()"
      (mark)="data.set(afterTap(data(), $event))"
    >
      @if (data().type !== PRESENT) {
        <absence-details [(data)]="data" [hasHalves]="hasHalves()" />
      }
    </student-mark>
  `,
})
export class NormalMode {
  readonly data = model.required<AttendanceRow>();
  readonly attendanceRegisterType = input<string>();
  readonly isCustomAttendanceEnabled = input(false);

  /**
   * Computed from the whole row, whereas the conditions for the details compare `data().type`
   * itself.
   */
  readonly type = computed(() => typeOf(this.data()));
  /**
   * An absence in a lesson has no halves, so it gets only the field for the reason.
   */
  readonly hasHalves = computed(
    () =>
      this.data().type === AttendanceType.ABSENT &&
      this.attendanceRegisterType() === AttendanceRegisterType.DAILY,
  );

  readonly PRESENT = AttendanceType.PRESENT;
  readonly afterTap = afterTap;
}
