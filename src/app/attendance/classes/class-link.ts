import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward } from 'ionicons/icons';
import { TimetablePeriod } from '../../core/models/timetable';
import { LessonHours } from '../lesson-hours';

/**
 * Opens one of the pages of a class. The current lessons appear below the name:
 * `<button class-link icon="icon-subject" [note]="9" (click)="…">Subjects</button>`
 */
@Component({
  selector: 'button[class-link]',
  imports: [IonIcon, LessonHours],
  host: { type: 'button' },
  template: `
    <span class="link">
      <img [src]="'assets/icon/' + icon() + '.svg'" alt="" />
      <span class="name">
        <ng-content />
        @if (note()) {
          <small>{{ note() }}</small>
        }
      </span>
      <ion-icon [icon]="chevronForward" flipRtl aria-hidden="true" />
    </span>
    @for (lesson of lessons(); track $index) {
      <span class="lesson">
        <span>
          <small>{{ heading() || lesson.classroomName }}</small>
          <b>{{ lesson.subjectName }}</b>
        </span>
        <lesson-hours [of]="lesson" [text]="hours()" />
      </span>
    }
    @if (isLoading()) {
      <span class="lesson placeholder"></span>
    }
  `,
  styleUrl: './class-link.css',
})
export class ClassLink {
  /** The name of an SVG file in `assets/icon/`, without its ending. */
  readonly icon = input.required<string>();
  readonly note = input<string | number>();
  readonly lessons = input<TimetablePeriod[] | null>();
  /** Shows a placeholder while the lessons are loading. */
  readonly isLoading = input(false);
  /** The text above each lesson. Without it, the classroom appears there. */
  readonly heading = input<string>();
  /** The text key for the start and the end of a lesson. */
  readonly hours = input('subjects_list.time_period');
  readonly chevronForward = chevronForward;
}
