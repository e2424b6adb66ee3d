import { Component, computed, input } from '@angular/core';
import { CustomDateFormatPipe } from '../core/dates/date-pipes';
import { daysOfRange } from './leave';

/** The days of an application in the user's language, or as the server wrote them: `<leave-dates [range]="leave.dateRange" />`. */
@Component({
  selector: 'leave-dates',
  imports: [CustomDateFormatPipe],
  template: `
    <bdi>
      @for (day of days(); track $index) {
        <span>{{ $first ? '' : '- ' }}{{ day | customDateFormat: 'D MMMM YYYY' }}</span
        >&ngsp;
      } @empty {
        {{ range() }}
      }
    </bdi>
  `,
  styles: `
    /* A line ends between the two; within one only where it is longer than the line. */
    span {
      display: inline-block;
    }
  `,
})
export class LeaveDates {
  readonly range = input<string>();
  readonly days = computed(() => daysOfRange(this.range()));
}
