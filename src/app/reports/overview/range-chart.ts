import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { informationCircleOutline } from 'ionicons/icons';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartParts, partsOf } from '../../core/ui/chart-parts';
import { barChart, GraphData, lineChart, prepareDataSets, Series } from '../charts';

/** From so many days on, bars lie one below the other. */
const LYING = 12;
const BAR = 28;
const SCALE = 34;

export interface ChartStyle {
  type: 'bar' | 'line';
  colours: Record<string, string>;
  /** Of the days below the chart, in degrees. */
  rotation?: number;
}

/** Draws amounts by day; each series can be hidden. What stands inside shows where there are none. */
@Component({
  selector: 'range-chart',
  imports: [ChartParts, IonIcon, TranslatorPipe],
  template: `
    @if (chart().series.length) {
      <chart-parts [parts]="parts()" [label]="label()" />
      <div class="legend">
        @for (one of chart().series; track one.name) {
          <button
            [attr.aria-pressed]="!hidden().includes(one.name)"
            [style.--colour]="one.colour"
            (click)="toggle(one.name)"
          >
            <i></i>{{ one.name }}
          </button>
        }
      </div>
      <p>
        <ion-icon [icon]="informationCircleOutline" aria-hidden="true" />
        {{ 'income.click_on_individual_categories_to_view_data' | translator }}
      </p>
    } @else {
      <ng-content />
    }
  `,
  styleUrl: './range-chart.css',
})
export class RangeChart {
  private readonly texts = inject(Texts);
  readonly graph = input.required<GraphData>();
  readonly look = input.required<ChartStyle>();
  readonly informationCircleOutline = informationCircleOutline;

  readonly label = computed(() => this.texts.get('analytics_and_reports.title'));
  readonly chart = computed(() => {
    const { labels, series } = prepareDataSets(this.graph(), this.look().colours);
    return { labels, series: series.map((one) => ({ ...one, name: this.wordFor(one.name) })) };
  });
  /** By name. */
  readonly hidden = linkedSignal({ source: this.graph, computation: (): string[] => [] });

  readonly parts = computed(() => {
    const { labels, series } = this.chart();
    const shown = series.filter(({ name }) => !this.hidden().includes(name));
    if (this.look().type === 'line')
      return [{ config: lineChart(labels, shown, this.look().rotation), height: '80vmin' }];
    if (labels.length < LYING) return [{ config: barChart(labels, shown), height: '80vmin' }];
    const highest = roundedUp(Math.max(1, ...labels.map((_, day) => sumOf(shown, day))));
    return partsOf(labels).map(({ part: days, first, end }) => {
      const bars = shown.map((one) => ({ ...one, data: one.data.slice(first, end) }));
      return { config: barChart(days, bars, highest), height: `${days.length * BAR + SCALE}px` };
    });
  });

  /** What a school calls in its own way keeps its name. */
  private wordFor(name: string): string {
    return this.texts.get(`analytics_and_reports.series.${name}`, null, name);
  }

  toggle(name: string): void {
    this.hidden.update((hidden) =>
      hidden.includes(name) ? hidden.filter((one) => one !== name) : [...hidden, name],
    );
  }
}

const sumOf = (series: Series[], day: number) =>
  series.reduce((sum, { data }) => sum + Math.max(0, data[day] ?? 0), 0);

/** To a number that looks well at the end of a scale: 2880 to 3000. */
function roundedUp(amount: number): number {
  const step = 10 ** Math.floor(Math.log10(amount));
  return Math.ceil(amount / step) * step;
}
