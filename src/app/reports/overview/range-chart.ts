import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { informationCircleOutline } from 'ionicons/icons';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartParts, partsOf } from '../../core/ui/chart-parts';
import { barChart, GraphData, lineChart, prepareDataSets, Series } from '../charts';

/** Charts with this number of days or more have horizontal bars. */
const HORIZONTAL_FROM = 12;
const BAR_HEIGHT = 28;
const SCALE_HEIGHT = 34;

export interface ChartStyle {
  type: 'bar' | 'line';
  colours: Record<string, string>;
  /** The rotation of the days below the chart, in degrees. */
  rotation?: number;
}

/** A chart of amounts by day. The user can hide each series. Without amounts, it shows its content. */
@Component({
  selector: 'range-chart',
  imports: [ChartParts, IonIcon, TranslatorPipe],
  template: `
    @if (chart().series.length) {
      <chart-parts [parts]="parts()" [label]="label()" />
      <div class="legend">
        @for (item of chart().series; track item.name) {
          <button
            [attr.aria-pressed]="!hiddenNames().includes(item.name)"
            [style.--colour]="item.colour"
            (click)="toggle(item.name)"
          >
            <i></i>{{ item.name }}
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
    return { labels, series: series.map((item) => ({ ...item, name: this.nameOf(item.name) })) };
  });
  readonly hiddenNames = linkedSignal({ source: this.graph, computation: (): string[] => [] });

  readonly parts = computed(() => {
    const { labels, series } = this.chart();
    const shown = series.filter(({ name }) => !this.hiddenNames().includes(name));
    if (this.look().type === 'line')
      return [{ config: lineChart(labels, shown, this.look().rotation), height: '80vmin' }];
    if (labels.length < HORIZONTAL_FROM)
      return [{ config: barChart(labels, shown), height: '80vmin' }];
    const highest = roundedUp(Math.max(1, ...labels.map((_, day) => sumOf(shown, day))));
    return partsOf(labels).map(({ part: days, first, end }) => {
      const bars = shown.map((item) => ({ ...item, data: item.data.slice(first, end) }));
      return {
        config: barChart(days, bars, highest),
        height: `${days.length * BAR_HEIGHT + SCALE_HEIGHT}px`,
      };
    });
  });

  /** Series that a school has added keep their name. */
  private nameOf(name: string): string {
    return this.texts.get(`analytics_and_reports.series.${name}`, null, name);
  }

  toggle(name: string): void {
    this.hiddenNames.update((hiddenNames) =>
      hiddenNames.includes(name)
        ? hiddenNames.filter((item) => item !== name)
        : [...hiddenNames, name],
    );
  }
}

const sumOf = (series: Series[], day: number) =>
  series.reduce((sum, { data }) => sum + Math.max(0, data[day] ?? 0), 0);

/** Rounds up to a number with one digit and zeros, for the end of the scale: 2880 becomes 3000. */
function roundedUp(amount: number): number {
  const step = 10 ** Math.floor(Math.log10(amount));
  return Math.ceil(amount / step) * step;
}
