import { Component, computed, input } from '@angular/core';
import { CustomDateFormatPipe } from '../core/dates/date-pipes';
import { daysOfRange } from './leave';

/**
 * The dates of an application in the user's language: `<leave-dates [range]="leave.dateRange" />`. Dates
 * in an unknown format stay as the server sent them.
 */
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
    /* Lines break between the two dates, and inside a date only if it is longer than the line. */
    span {
      display: inline-block;
    }
  `,
})
export class LeaveDates {
  readonly range = input<string>();
  readonly days = computed(() => daysOfRange(this.range()));
}
