import { Component, computed, input, numberAttribute } from '@angular/core';

/** Grey rows that show while a list loads: `<row-skeletons rows="4" />`. */
@Component({
  selector: 'row-skeletons',
  template: `
    @for (row of list(); track $index) {
      <div class="row"><i></i><b></b><b></b></div>
    }
  `,
  host: { 'aria-hidden': 'true' },
  styles: `
    :host {
      display: block;
    }
    .row {
      display: grid;
      grid-template-columns: 44px 1fr;
      gap: var(--space-s) var(--space-m);
      align-content: center;
      padding: 14px var(--space-m);
    }
    i {
      grid-row: span 2;
      height: 44px;
      border-radius: 50%;
    }
    i,
    b {
      background: var(--line);
      animation: breathe 1.6s ease-in-out infinite alternate;
    }
    b {
      height: 14px;
      width: 75%;
      border-radius: 7px;
    }
    b:last-child {
      width: 45%;
    }
  `,
})
export class RowSkeletons {
  readonly rows = input(6, { transform: numberAttribute });
  readonly list = computed(() => Array.from({ length: this.rows() }));
}
