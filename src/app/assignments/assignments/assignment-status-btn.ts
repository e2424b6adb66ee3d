import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AnswerStatus } from '../records';

const LOOKS: Record<string, { text: string; colour?: string }> = {
  null: { text: 'assignments.pending' },
  0: { text: 'assignments.submitted', colour: 'var(--kind-exams)' },
  ACCEPTED: { text: 'assignments.accepted', colour: 'var(--ion-color-success)' },
  REJECTED: { text: 'assignments.rejected', colour: 'var(--ion-color-danger)' },
};

/** The status of a student's answer. "Pending" stands out, because the student still has to answer. */
@Component({
  selector: 'assignment-status-btn',
  imports: [TranslatorPipe],
  template: `
    @if (look(); as look) {
      <span [class.pending]="!look.colour" [style.color]="look.colour">
        {{ look.text | translator }}
      </span>
    }
  `,
  styles: `
    span {
      display: inline-block;
      padding: 2px 10px;
      border: 1px solid;
      border-radius: 99px;
      font-size: var(--text-s);
      font-weight: 600;
      line-height: 1.4;
    }
    .pending {
      color: var(--on-accent);
      background: var(--accent);
      border-color: var(--accent);
    }
  `,
})
export class AssignmentStatusBtnComponent {
  readonly statusCode = input<AnswerStatus>();
  protected readonly look = computed(() => LOOKS[String(this.statusCode() ?? null)]);
}
