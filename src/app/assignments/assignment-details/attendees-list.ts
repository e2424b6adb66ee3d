/*
 * Lists the students that come with the assignment record and lets a row unfold into an evaluation
 * form if the work is handed in outside the app. Which rows are open is kept here, while the
 * drafts belong to the page and are only passed on to the forms. Closing a row removes its form
 * but not its draft, so the closed row can still say that something is not saved.
 */
import { Component, computed, input, signal, WritableSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { MoreRows } from '../../core/lists/more-rows';
import { Id } from '../../core/models/model';
import { EmptyState } from '../../core/ui/empty-state';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { UserPicture } from '../../core/ui/user-picture';
import { Assignment } from '../records';
import { Drafts, OfflineAssignmentEvaluationFormComponent } from './offline-evaluation-form';

/** The students of an assignment. Here, teachers evaluate work that was handed in outside the app. */
@Component({
  selector: 'attendees-list',
  imports: [
    EmptyState,
    IonIcon,
    MoreRows,
    OfflineAssignmentEvaluationFormComponent,
    TranslatorPipe,
    UserPicture,
  ],
  template: `
    @if (attendees().length) {
      <ul class="lines">
        @for (student of attendees().slice(0, more.count()); track student.id) {
          <li>
            @if (isEvaluatedHere()) {
              <button
                type="button"
                [attr.aria-expanded]="!!opened()[student.id]"
                (click)="toggleFunc(student.id)"
              >
                <user-picture [photo]="student.photo_url" [name]="student.full_name" />
                <span class="person">
                  <b dir="auto">{{ student.full_name }}</b>
                  <small>{{ student.admission_no }}</small>
                  @if (drafts()()[student.id] && !opened()[student.id]) {
                    <small class="pending">{{ 'mark_attendance.not_saved' | translator }}</small>
                  }
                </span>
                <ion-icon
                  aria-hidden="true"
                  [icon]="opened()[student.id] ? chevronUp : chevronDown"
                />
              </button>
              @if (opened()[student.id]) {
                <offline-assignment-evaluation-form
                  [assignment]="assignment()"
                  [studentId]="student.id"
                  [drafts]="drafts()"
                  (saved)="toggleFunc(student.id)"
                />
              }
            } @else {
              <div class="row">
                <user-picture [photo]="student.photo_url" [name]="student.full_name" />
                <span class="person">
                  <b dir="auto">{{ student.full_name }}</b>
                  <small>{{ student.admission_no }}</small>
                </span>
              </div>
            }
          </li>
        }
      </ul>
    } @else {
      <empty-state [message]="'assignments.no_students' | translator" />
    }
    <more-rows #more [of]="attendees()" />
  `,
  styleUrl: './people.css',
})
export class AttendeesListComponent {
  readonly assignment = input.required<Assignment>();
  /**
   * An input that holds a signal, so the template calls it twice: `drafts()` gives the signal to
   * pass on and `drafts()()` its content.
   */
  readonly drafts = input.required<WritableSignal<Drafts>>();

  protected readonly attendees = computed(() => this.assignment().students ?? []);
  /**
   * Both flags must be set explicitly. If `is_online` is missing, the rows are plain and can't be
   * opened.
   */
  protected readonly isEvaluatedHere = computed(
    () => this.assignment().is_published === true && this.assignment().is_online === false,
  );
  /**
   * A missing id means closed, so all rows start closed. Several can be open at once.
   */
  protected readonly opened = signal<Record<Id, boolean>>({});
  protected readonly chevronDown = chevronDown;
  protected readonly chevronUp = chevronUp;

  protected toggleFunc(studentId: Id): void {
    // Builds a new object so that the signal notices the change. From {5: true}, toggling 7 gives
    // {5: true, 7: true}, and toggling 5 then gives {5: false, 7: true}. The form's `saved` event
    // also ends here and closes its row, which is open at that moment.
    this.opened.update((opened) => ({ ...opened, [studentId]: !opened[studentId] }));
  }
}
