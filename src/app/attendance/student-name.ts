import { Component, computed, input } from '@angular/core';
import { Listed } from './student-order';

/**
 * The name of a student in a list, with their numbers above it: `<student-name [student]="row" />`.
 * The content appears beside the numbers.
 */
@Component({
  selector: 'student-name',
  template: `
    <div>
      <bdi>{{ numbers() }}</bdi>
      <ng-content />
    </div>
    <b>{{ student().name }}</b>
  `,
  styles: `
    :host {
      flex: 1 1 7rem;
      min-width: 0;
      line-height: 1.3;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--space-s);
      font-size: var(--text-xs);
      font-variant-numeric: tabular-nums;
      color: var(--text-quiet);
    }
    b {
      font-weight: 600;
    }
  `,
})
export class StudentName {
  readonly student = input.required<Listed>();
  readonly numbers = computed(() =>
    [this.student().admissionNumber, this.student().rollNumber].filter(Boolean).join(' - '),
  );
}
