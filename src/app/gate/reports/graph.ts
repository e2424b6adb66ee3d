import type { ChartConfiguration, ScriptableScaleContext } from 'chart.js';
import { BEHIND_BARS, partsOf } from '../../core/ui/chart-parts';

/** The height of a day, in pixels: few days have more room. */
const heightOf = (days: number) => (days > 5 ? 35 : 50);

/** 1200000 is "1,200,000", and nothing is said of none. */
export const countText = (count: number): string =>
  count > 0 ? count.toLocaleString('en-US') : '';

/** In the colour of the chart's texts. The library takes a function here, its types only a text. */
const colour = ({ chart }: ScriptableScaleContext) => chart.options.color;
const border = { display: true, color: colour as unknown as string };

/** A lying bar for each day, in parts with a common scale. */
export function graphOf(labels: string[], data: number[]) {
  const suggestedMax = Math.max(0, ...data) + 1;
  return partsOf(labels).map(({ part, first, end }) => {
    const config: ChartConfiguration<'bar'> = {
      type: 'bar',
      data: {
        labels: part,
        datasets: [
          { data: data.slice(first, end), backgroundColor: 'rgb(46, 150, 255)', barThickness: 14 },
        ],
      },
      options: {
        indexAxis: 'y',
        events: [],
        scales: {
          x: {
            position: 'top',
            beginAtZero: true,
            suggestedMax,
            ticks: { precision: 0 },
            grid: { display: false },
            border,
          },
          y: { ticks: { autoSkip: false }, grid: { display: false }, border },
        },
        plugins: {
          datalabels: {
            ...BEHIND_BARS,
            display: true,
            offset: 2,
            font: { size: 10 },
            formatter: countText,
          },
        },
      },
    };
    return { config, height: `${part.length * heightOf(labels.length)}px` };
  });
}
