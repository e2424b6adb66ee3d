import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../texts/translator.pipe';

/** The key of a label, and what the server says; without that, the row is left out. */
export type ValueRow = readonly [labelKey: string, value?: string | number | null];

/**
 * Facts of a record, a line each:
 * `<value-rows [rows]="[['library.title', book.title], ['library.due_date', book.dueDate]]" />`
 * Where values hold more than text, the theme dresses your own `<dl class="rows">` alike.
 */
@Component({
  selector: 'value-rows',
  imports: [TranslatorPipe],
  template: `
    <dl class="rows">
      @for (row of shown(); track row[0]) {
        <div>
          <dt>{{ row[0] | translator }}</dt>
          <dd dir="auto">{{ row[1] }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
    }
    /* What somebody wrote has a direction of its own, but stands beside its name. */
    dd {
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
    dt::after {
      content: var(--after-label, '');
    }
  `,
})
export class ValueRows {
  readonly rows = input.required<readonly ValueRow[]>();
  readonly shown = computed(() => this.rows().filter(([, value]) => value != null && value !== ''));
}
