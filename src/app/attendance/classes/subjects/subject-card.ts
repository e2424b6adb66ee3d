import { Component, input } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { Subject } from '../../../core/school/batch';
import { UserPicture } from '../../../core/ui/user-picture';

/**
 * A subject with its teachers. If there are none, the card shows its content:
 * `<subject-card [subject]="subject" [weekly]="…" [teachers]="…">No teachers</subject-card>`
 */
@Component({
  selector: 'subject-card',
  imports: [IonCard, UserPicture],
  template: `
    <ion-card>
      <div class="heading">
        <h2>{{ subject().name }}</h2>
        <span>{{ subject().code }}</span>
      </div>
      <p>{{ weekly() }}</p>
      @for (teacher of teachers(); track $index) {
        <div class="teacher">
          <user-picture [photo]="teacher.profile_photo" [name]="teacher.full_name" />
          {{ teacher.full_name }}
        </div>
      } @empty {
        <ng-content />
      }
    </ion-card>
  `,
  styles: `
    ion-card {
      padding: 12px var(--space-m);
      margin-block: 12px 0;
    }
    .heading {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      justify-content: space-between;
      column-gap: var(--space-m);
    }
    h2,
    p {
      margin: 0;
    }
    h2 {
      font-size: var(--text-m);
    }
    span,
    p {
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    .teacher {
      --size: 32px;
      display: flex;
      align-items: center;
      gap: 12px;
      margin-block-start: var(--space-s);
    }
  `,
})
export class SubjectCard {
  readonly subject = input.required<Subject>();
  /** The text with the number of lessons a week. */
  readonly weekly = input.required<string>();
  readonly teachers = input.required<Subject['employees']>();
}
