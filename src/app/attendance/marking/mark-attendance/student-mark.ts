import { Component, computed, input, output } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { AttendanceType, wordOf } from '../../attendance';
import { MarkWord } from '../../mark-word';
import { StudentName } from '../../student-name';
import { AttendanceRow } from './register';

/**
 * A student with the buttons that mark him or, in a register that is locked, the word for it. What
 * belongs to the mark follows inside, below.
 */
@Component({
  selector: 'student-mark',
  imports: [IonSpinner, MarkWord, StudentName, TranslatorPipe],
  host: { '[class.absent]': 'type() === ABSENT', '[class.late]': 'isLate()' },
  template: `
    <student-name [student]="row()">
      @if (isUnsaved()) {
        <strong role="status">{{ 'mark_attendance.not_saved' | translator }}</strong>
      }
    </student-name>
    @if (isLocked()) {
      @if (type() === ABSENT || (isLate() && isCustomAttendanceEnabled())) {
        <mark-word [type]="type()" />
      }
    } @else {
      <div>
        @for (button of buttons(); track button) {
          <button
            type="button"
            [class.chosen]="type() === button"
            [class.waiting]="busy() === button"
            [disabled]="busy()"
            [attr.aria-pressed]="type() === button"
            [attr.aria-label]="(wordOf(button) | translator) + ', ' + row().name"
            (click)="mark.emit(button)"
          >
            @if (busy() === button) {
              <ion-spinner name="crescent" />
            } @else {
              {{ wordOf(button) | translator }}
            }
          </button>
        }
      </div>
    }
    <ng-content />
  `,
  styleUrl: './student-mark.css',
})
export class StudentMark {
  readonly row = input.required<AttendanceRow>();
  readonly type = input.required<string>();
  readonly isCustomAttendanceEnabled = input(false);
  readonly isLocked = input(false);
  /** The button whose request is under way: until then, both are deaf. */
  readonly busy = input<string>();
  /** The last tap has come to nothing. */
  readonly isUnsaved = input(false);
  readonly mark = output<string>();

  readonly isLate = computed(
    () => this.type() !== AttendanceType.ABSENT && this.type() !== AttendanceType.PRESENT,
  );
  readonly buttons = computed(() =>
    this.isCustomAttendanceEnabled()
      ? [AttendanceType.ABSENT, AttendanceType.LATE]
      : [AttendanceType.ABSENT],
  );
  readonly ABSENT = AttendanceType.ABSENT;
  readonly wordOf = wordOf;
}
