import { Component, computed, effect, ElementRef, input, viewChild } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';

/**
 * Draws a doughnut, bars or lines with chart.js, whose code comes with the first chart; as high as
 * its host is made. Texts and lines take the theme's colours. Your own are lightened in the dark,
 * and `var(--accent)` is read from the theme. What has no colour gets one. On pages that read from
 * right to left, the x axis does too.
 *
 * `<app-chart [config]="chart()" [label]="'fees.collected' | translator" style="height: 320px" />`
 *
 * Legend and value labels are off until asked for: `plugins: { legend: { display: true }, datalabels:
 * { display: true } }`. Lying bars: `indexAxis: 'y'`. Taps: `onClick: (_, [bar]) => bar && open(bar.index)`.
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
    :host {
      display: block;
      position: relative;
      height: 240px;
    }
    /* For who can't see the chart. */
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

/** "Monday: Present 31, Absent 4", a line for each label. */
export function figuresOf({ labels = [], datasets }: ChartConfiguration['data']): string[] {
  return labels.map((label, index) => {
    const values = datasets
      .filter(({ hidden, data }) => !hidden && typeof data[index] === 'number')
      .map(({ label = '', data }) => `${label} ${data[index] as number}`.trim());
    return `${[label].flat().join(' ')}: ${values.join(', ')}`;
  });
}
