import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartParts } from '../../core/ui/chart-parts';
import { graphOf } from './graph';

/** Shows the number of records by day. */
@Component({
  selector: 'graph-component',
  imports: [ChartParts, TranslatorPipe],
  template: `<chart-parts [parts]="parts()" [label]="'gate_reports.title' | translator" />`,
  styles: `
    :host {
      display: block;
      margin: var(--space-s);
      padding: 12px;
      border-radius: var(--radius);
      background: var(--surface);
      box-shadow: var(--shadow);
    }
  `,
})
export class GraphComponent {
  readonly labels = input.required<string[]>();
  readonly data = input.required<number[]>();
  readonly parts = computed(() => graphOf(this.labels(), this.data()));
}
