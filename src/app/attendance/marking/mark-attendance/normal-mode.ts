import { Component, computed, input, model, signal } from '@angular/core';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { AttendanceRegisterType, AttendanceType } from '../../attendance';
import { afterTap, AttendanceRow, typeOf, withHalf } from './register';
import { StudentMark } from './student-mark';

/** A student who is marked on the screen, until the whole register is saved. */
@Component({
  selector: 'normal-mode',
  imports: [StudentMark, TranslatorPipe],
  template: `
    <student-mark
      [row]="data()"
      [type]="type()"
      [isCustomAttendanceEnabled]="isCustomAttendanceEnabled()"
      (mark)="data.set(afterTap(data(), $event))"
    >
      @if (data().type !== PRESENT) {
        <div class="details">
          @if (hasHalves()) {
            <span>
              @for (half of halves; track half.field) {
                <label>
                  <input
                    type="checkbox"
                    [checked]="data()[half.field]"
                    (change)="data.set(withHalf(data(), half.field, $any($event.target).checked))"
                  />
                  {{ half.name | translator }}
                </label>
              }
            </span>
          }
          <label class="reason" [class.open]="isReasonOpen()" [attr.data-text]="data().reason">
            <textarea
              rows="1"
              [placeholder]="'mark_attendance.reason' | translator"
              [attr.aria-label]="'mark_attendance.reason' | translator"
              [value]="data().reason ?? ''"
              (focus)="hadFocus.set(true)"
              (input)="data.set({ ...data(), reason: $any($event.target).value })"
            ></textarea>
          </label>
        </div>
      }
    </student-mark>
  `,
  styleUrl: './normal-mode.css',
})
export class NormalMode {
  readonly data = model.required<AttendanceRow>();
  readonly attendanceRegisterType = input<string>();
  readonly isCustomAttendanceEnabled = input(false);

  readonly type = computed(() => typeOf(this.data()));
  readonly hasHalves = computed(
    () =>
      this.data().type === AttendanceType.ABSENT &&
      this.attendanceRegisterType() === AttendanceRegisterType.DAILY,
  );
  /** It stays open: rows that move when a field is left would slip away under the next tap. */
  readonly hadFocus = signal(false);
  readonly isReasonOpen = computed(() => this.hadFocus() || !!this.data().reason);

  readonly PRESENT = AttendanceType.PRESENT;
  readonly afterTap = afterTap;
  readonly withHalf = withHalf;
  readonly halves = [
    { field: 'isForenoon', name: 'mark_attendance.forenoon' },
    { field: 'isAfternoon', name: 'mark_attendance.afternoon' },
  ] as const;
}
