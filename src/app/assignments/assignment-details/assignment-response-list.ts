/*
 * Loads the answers for the assignment id it is given and shows them as a list of buttons, each
 * leading to the page of that answer. The template tells three states apart by the loaded value:
 * undefined shows the loading state, an empty array the empty message, and a filled one the rows.
 */
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { chevronForward } from 'ionicons/icons';
import { map } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { listOf } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { AssignmentProvider } from '../assignment.provider';
import { AssignmentAnswer } from '../records';

/** The answers to an assignment. A tap on an answer opens it. */
@Component({
  selector: 'assignment-response-list',
  imports: [CustomDateFormatPipe, EmptyState, IonIcon, LoadEnd, MoreRows, TranslatorPipe],
  template: `
    @if (responses.value(); as all) {
      @if (all.length) {
        <ul class="lines">
          @for (answer of all.slice(0, more.count()); track answer.id) {
            <li>
              <button type="button" (click)="openAssignmentResponseDetails(answer.id)">
                <span class="person">
                  <b dir="auto">{{ answer.student?.full_name }}</b>
                  <small [class.pending]="answer.status === 0">
                    {{ 'assignments.status' | translator: { statusCode: '' + answer.status } }}
                  </small>
                </span>
                <small>{{ answer.submitted_on | customDateFormat: 'D/M/YYYY' }}</small>
                <ion-icon [icon]="chevronForward" flipRtl aria-hidden="true" />
              </button>
            </li>
          }
        </ul>
      } @else {
        <empty-state [message]="'assignments.assignment_details.empty_response' | translator" />
      }
      <more-rows #more [of]="all" />
    } @else {
      <load-end [of]="responses" />
    }
  `,
  styleUrl: './people.css',
})
export class AssignmentResponseListComponent {
  private readonly service = inject(AssignmentProvider);
  private readonly navigation = inject(NavController);

  readonly id = input.required<Id>();
  /**
   * Public because the details page reloads it together with its own record and reads from it
   * whether the answers are outdated.
   */
  readonly responses = load({
    params: this.id,
    // Unwraps the reply to a plain array, so that the template can use its length and slice it. An
    // empty array is truthy and therefore still reaches the branch with the empty message.
    stream: (id) =>
      this.service
        .getAssignmentResponseList(id)
        .pipe(map((reply): AssignmentAnswer[] => listOf('assignment_answers')(reply))),
    forbidden: 'stay',
    toast: 'assignment_response_list.could_not_load_assignment_responses',
  });
  protected readonly chevronForward = chevronForward;

  protected openAssignmentResponseDetails(answerId: Id): void {
    // The id is encoded so that it stays a single part of the path: "a/b" becomes "a%2Fb" and does
    // not add a level to the route.
    void this.navigation.navigateForward(
      `/assignment-response-details/${encodeURIComponent(answerId)}`,
    );
  }
}
