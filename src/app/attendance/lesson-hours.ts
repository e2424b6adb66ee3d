import { Component, input } from '@angular/core';
import { JoinedPipe } from '../core/filters/joined.pipe';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/** The start and the end of a lesson, or only the known one: `<lesson-hours [of]="period" />` */
@Component({
  selector: 'lesson-hours',
  imports: [JoinedPipe, TranslatorPipe],
  template: `
    @let lesson = of();
    <bdi>{{
      lesson.startTime && lesson.endTime
        ? (text() | translator: { startTime: lesson.startTime, endTime: lesson.endTime })
        : ([lesson.startTime, lesson.endTime] | joined)
    }}</bdi>
  `,
})
export class LessonHours {
  readonly of = input.required<{ startTime?: string | null; endTime?: string | null }>();
  readonly text = input('subjects_list.time_period');
}
