import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward } from 'ionicons/icons';

/**
 * A way from a class to one of its pages; lessons that are on stand below:
 * `<button class-link icon="icon-subject" [note]="9" (click)="…">Subjects</button>`
 */
@Component({
  selector: 'button[class-link]',
  imports: [IonIcon],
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
          <small>{{ lesson.heading }}</small>
          <b>{{ lesson.subject }}</b>
        </span>
        <bdi>{{ lesson.time }}</bdi>
      </span>
    }
  `,
  styleUrl: './class-link.css',
})
export class ClassLink {
  /** A file of `assets/icon/`. */
  readonly icon = input.required<string>();
  readonly note = input<string | number>();
  readonly lessons = input<{ heading?: string; subject: string; time: string }[]>([]);
  readonly chevronForward = chevronForward;
}
