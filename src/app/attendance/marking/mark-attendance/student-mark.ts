import { Component, computed, input, output } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { AttendanceType, wordOf } from '../../attendance';
import { MarkWord } from '../../mark-word';
import { StudentName } from '../../student-name';
import { AttendanceRow } from './register';

/**
 * A student with the buttons to mark them. In a locked register, it shows the mark as a word instead.
 * The content appears below, for example the reason.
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
  /** The button with a request in flight. Until it ends, both buttons are disabled. */
  readonly busy = input<string>();
  /** The last tap could not be saved. */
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
