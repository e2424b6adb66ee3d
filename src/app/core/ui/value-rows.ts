import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../texts/translator.pipe';

/** The key of a label, and what the server says; without that, the row is left out. */
export type ValueRow = readonly [labelKey: string, value?: string | number | null];

/**
 * Facts of a record, a line each:
 * `<value-rows [rows]="[['library.title', book.title], ['library.due_date', book.dueDate]]" />`
 */
@Component({
  selector: 'value-rows',
  imports: [TranslatorPipe],
  template: `
    <dl>
      @for (row of shown(); track row[0]) {
        <dt>{{ row[0] | translator }}</dt>
        <dd>{{ row[1] }}</dd>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }
    dl {
      display: grid;
      grid-template-columns: 7rem minmax(0, 1fr);
      gap: var(--space-xs) var(--space-m);
      margin: 0;
    }
    dt::after {
      content: var(--after-label, '');
    }
    dt {
      color: var(--text-quiet);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
    /* Large letters have no room beside each other. */
    @container (width < 13rem) {
      dl {
        grid-template-columns: minmax(0, 1fr);
        row-gap: 0;
      }
      dd {
        margin-block-end: var(--space-s);
      }
    }
  `,
})
export class ValueRows {
  readonly rows = input.required<readonly ValueRow[]>();
  readonly shown = computed(() => this.rows().filter(([, value]) => value != null && value !== ''));
}
