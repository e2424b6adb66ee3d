import { Component, input } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';
import type { Context } from 'chartjs-plugin-datalabels';
import { ChartView } from './chart';

/** Highest number of bars in one chart. All days of a year would take seconds to draw. */
const MAX_BARS = 30;

/**
 * Splits the rows of a long chart into parts of about the same length, for `<chart-parts>`:
 * `partsOf(days).map(({ part, first, end }) => ({ config: barChart(part, amounts.slice(first, end)), height: '300px' }))`
 */
export function partsOf<Row>(rows: Row[]): { part: Row[]; first: number; end: number }[] {
  const count = Math.ceil(rows.length / MAX_BARS);
  const length = Math.ceil(rows.length / count);
  return Array.from({ length: count }, (_, index) => {
    const [first, end] = [index * length, (index + 1) * length];
    return { part: rows.slice(first, end), first, end };
  });
}

/**
 * Shows the values of horizontal bars behind their ends: `datalabels: { display: true, ...BEHIND_BARS }`. For the
 * plug-in, a bar always ends on the right, also on pages that are written from right to left.
 */
export const BEHIND_BARS = {
  anchor: ({ chart }: Context) => (chart.scales['x'].options.reverse ? 'start' : 'end'),
  align: ({ chart }: Context) => (chart.scales['x'].options.reverse ? 'left' : 'right'),
} as const;

/**
 * A long chart in parts, one below the other. Only the visible parts are drawn. `partsOf` makes the parts:
 * `<chart-parts [parts]="parts()" [label]="'gate_reports.title' | translator" />`
 */
@Component({
  selector: 'chart-parts',
  imports: [ChartView],
  template: `
    <!-- A change creates new parts, so only the visible charts are drawn again. -->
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
