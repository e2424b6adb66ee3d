import { Component, input } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';
import type { Context } from 'chartjs-plugin-datalabels';
import { ChartView } from './chart';

/** More bars make no drawing: a year in one would take seconds. */
const LONGEST = 30;

/**
 * Cuts what lies along a long chart into parts of about one length, for a drawing each:
 * `partsOf(days).map(({ part, first, end }) => ({ config: barChart(part, amounts.slice(first, end)), height: '300px' }))`
 */
export function partsOf<Row>(rows: Row[]): { part: Row[]; first: number; end: number }[] {
  const count = Math.ceil(rows.length / LONGEST);
  const length = Math.ceil(rows.length / count);
  return Array.from({ length: count }, (_, index) => {
    const [first, end] = [index * length, (index + 1) * length];
    return { part: rows.slice(first, end), first, end };
  });
}

/**
 * Where the values of lying bars stand: `datalabels: { display: true, ...BEHIND_BARS }`. For the
 * plug-in, a bar ends at its right, also on pages that read from right to left.
 */
export const BEHIND_BARS = {
  anchor: ({ chart }: Context) => (chart.scales['x'].options.reverse ? 'start' : 'end'),
  align: ({ chart }: Context) => (chart.scales['x'].options.reverse ? 'left' : 'right'),
} as const;

/** Charts one below the other, of which only those in sight are drawn. */
@Component({
  selector: 'chart-parts',
  imports: [ChartView],
  template: `
    <!-- Each change makes new parts, so that only those in sight are drawn again. -->
    @for (part of parts(); track part) {
      @defer (on viewport) {
        <app-chart [config]="part.config" [label]="label()" [style.height]="part.height" />
      } @placeholder {
        <div [style.height]="part.height"></div>
      }
    }
  `,
  styles: ':host { display: block }',
})
export class ChartParts {
  readonly parts = input.required<{ config: ChartConfiguration; height: string }[]>();
  readonly label = input('');
}
