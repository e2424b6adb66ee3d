/*
 * Draws as many placeholder rows as `rows` says, by looping over an array of that length. Screen
 * readers skip them, because the host is hidden from them.
 */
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
      animation: breathe 1.6s ease-in-out infinite alternate;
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
    }
    b {
      height: 14px;
      width: 75%;
      border-radius: 7px;
    }
    b:last-child {
      width: 45%;
    }
    @keyframes breathe {
      to {
        opacity: 0.5;
      }
    }
  `,
})
export class RowSkeletons {
  /**
   * An attribute such as `rows="4"` arrives as text, so it is converted to a number.
   */
  readonly rows = input(6, { transform: numberAttribute });
  /**
   * Only the length counts. The elements are all undefined, so the template tracks them by index.
   */
  readonly list = computed(() => Array.from({ length: this.rows() }));
}
