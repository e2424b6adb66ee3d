/*
 * Decides how a day's list ends from the error in a `Loaded` value. If `isDayRefused` accepts the
 * error's status, the empty state appears; otherwise the same value goes on to `<load-end>`.
 */
import { Component, computed, input } from '@angular/core';
import { calendarOutline } from 'ionicons/icons';
import { statusOf } from '../core/http/reply';
import { Loaded } from '../core/loading/load';
import { LoadEnd } from '../core/loading/load-end';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';
import { isDayRefused } from './days';

/**
 * Like `<load-end>`, but says "No Timetable" if a day has no lessons or no register:
 * `<day-end [of]="register" />`
 */
@Component({
  selector: 'day-end',
  imports: [EmptyState, LoadEnd, TranslatorPipe],
  template: `
    @if (isRefused()) {
      <empty-state
        [message]="'mark_attendance.no_timetable' | translator"
        [icon]="calendarOutline"
      />
    } @else {
      <load-end [of]="of()" />
    }
  `,
})
export class DayEnd {
  readonly of = input.required<Loaded<unknown>>();
  /**
   * A 404 gives true. 401, 403 and 500 give false, as does an undefined status, which counts as 0.
   */
  protected readonly isRefused = computed(() => isDayRefused(statusOf(this.of().error())));
  protected readonly calendarOutline = calendarOutline;
}
