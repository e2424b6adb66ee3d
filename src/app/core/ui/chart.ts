import { Component, computed, effect, ElementRef, input, viewChild } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';

/**
 * Draws a doughnut, bar or line chart with chart.js:
 *
 * `<app-chart [config]="chart()" [label]="'fees.collected' | translator" style="height: 320px" />`
 *
 * - Legend and values are hidden by default. To show them:
 *   `plugins: { legend: { display: true }, datalabels: { display: true } }`
 * - Horizontal bars: `indexAxis: 'y'`. Taps: `onClick: (_, [bar]) => bar && open(bar.index)`.
 * - A dataset may have a fixed colour, which is lighter in the dark theme, or one of the theme, such as
 *   `var(--accent)`. Otherwise, the chart chooses one.
 * - On pages that are written from right to left, the x axis starts on the right.
 */
@Component({
  selector: 'app-chart',
  host: { role: 'figure', '[attr.aria-label]': 'label()' },
  template: `
    <canvas #canvas aria-hidden="true"></canvas>
    <ul>
      @for (line of figures(); track $index) {
        <li>{{ line }}</li>
      }
    </ul>
  `,
  styles: `
    /*
     * Not a block: on pages that are written from right to left, iPhones report the free space beside the canvas
     * as its margin, and chart.js would never fill it.
     */
    :host {
      display: grid;
      position: relative;
      height: 240px;
    }
    /* The list is only for screen readers. */
    ul {
      position: absolute;
      top: 0;
      width: 1px;
      height: 1px;
      margin: 0;
      overflow: hidden;
      clip-path: inset(50%);
    }
  `,
})
export class ChartView {
  readonly config = input.required<ChartConfiguration>();
  readonly label = input('');
  readonly figures = computed(() => figuresOf(this.config().data));
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  constructor() {
    effect((onCleanup) => {
      const canvas = this.canvas().nativeElement;
      const config = this.config();
      const drawing = import('./chart-drawing').then(({ draw }) => draw(canvas, config));
      onCleanup(() => void drawing.then((stop) => stop()));
    });
  }
}

/** Returns a line for each label: "Monday: Present 31, Absent 4". */
export function figuresOf({ labels = [], datasets }: ChartConfiguration['data']): string[] {
  return labels.map((label, index) => {
    const values = datasets
      .filter(({ hidden, data }) => !hidden && typeof data[index] === 'number')
      .map(({ label = '', data }) => `${label} ${data[index] as number}`.trim());
    return `${[label].flat().join(' ')}: ${values.join(', ')}`;
  });
}
