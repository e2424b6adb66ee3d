import { Component, computed, input } from '@angular/core';
import { Listed } from './student-order';

/** A student in a list, below his numbers: `<student-name [student]="row" />` */
@Component({
  selector: 'student-name',
  template: `
    <bdi>{{ numbers() }}</bdi>
    <b>{{ student().name }}</b>
  `,
  styles: `
    :host {
      flex: 1 1 7rem;
      min-width: 0;
      line-height: 1.3;
    }
    bdi {
      display: block;
      font-size: var(--text-xs);
      font-variant-numeric: tabular-nums;
      text-align: -webkit-match-parent;
      text-align: match-parent;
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
