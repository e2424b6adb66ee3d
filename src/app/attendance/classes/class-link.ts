import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward } from 'ionicons/icons';
import { TimetablePeriod } from '../../core/models/timetable';
import { LessonHours } from '../lesson-hours';

/**
 * A way from a class to one of its pages; lessons that are on stand below:
 * `<button class-link icon="icon-subject" [note]="9" (click)="…">Subjects</button>`
 */
@Component({
  selector: 'button[class-link]',
  imports: [IonIcon, LessonHours],
  host: { type: 'button' },
  template: `
    <span class="way">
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
    @if (waiting()) {
      <span class="lesson coming"></span>
    }
  `,
  styleUrl: './class-link.css',
})
export class ClassLink {
  /** A file of `assets/icon/`. */
  readonly icon = input.required<string>();
  readonly note = input<string | number>();
  readonly lessons = input<TimetablePeriod[] | null>();
  /** They are still on their way. */
  readonly waiting = input(false);
  /** Stands above each lesson; without it, the room does. */
  readonly heading = input<string>();
  /** Key of the text that tells when a lesson begins and ends. */
  readonly hours = input('subjects_list.time_period');
  readonly chevronForward = chevronForward;
}
