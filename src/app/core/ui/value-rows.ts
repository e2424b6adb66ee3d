import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../texts/translator.pipe';

/** The key of the label, and the value. A row without a value is left out. */
export type ValueRow = readonly [labelKey: string, value?: string | number | null];

/**
 * Shows the fields of a record, one in each line:
 * `<value-rows [rows]="[['library.title', book.title], ['library.due_date', book.dueDate]]" />`
 * If a value is more than a text, write your own `<dl class="rows">`: the theme gives it the same look.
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
    /* A value in another language keeps its own direction, but starts beside its label. */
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
