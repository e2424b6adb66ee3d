import { Component, computed, input, model, signal } from '@angular/core';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { AttendanceRow, withHalf } from './register';

/**
 * The fields for the missed half of the day and for the reason:
 * `<absence-details [(data)]="row" [hasHalves]="true" />`
 */
@Component({
  selector: 'absence-details',
  imports: [TranslatorPipe],
  template: `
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
        dir="auto"
        [placeholder]="'mark_attendance.reason' | translator"
        [attr.aria-label]="'mark_attendance.reason' | translator"
        [value]="data().reason ?? ''"
        (focus)="hadFocus.set(true)"
        (input)="data.set({ ...data(), reason: $any($event.target).value })"
      ></textarea>
    </label>
  `,
  styleUrl: './absence-details.css',
})
export class AbsenceDetails<Row extends AttendanceRow> {
  readonly data = model.required<Row>();
  readonly hasHalves = input(false);

  /** After the first focus, the field keeps its size. If it shrank, the next rows would move under a tap. */
  readonly hadFocus = signal(false);
  readonly isReasonOpen = computed(() => this.hadFocus() || !!this.data().reason);

  readonly withHalf = withHalf;
  readonly halves = [
    { field: 'isForenoon', name: 'mark_attendance.forenoon' },
    { field: 'isAfternoon', name: 'mark_attendance.afternoon' },
  ] as const;
}
