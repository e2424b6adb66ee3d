import type { ChartConfiguration, ScriptableScaleContext } from 'chart.js';
import { BEHIND_BARS, partsOf } from '../../core/ui/chart-parts';

/** The height of each day in pixels. Days have more space in a short graph. */
const rowHeight = (dayCount: number) => (dayCount > 5 ? 35 : 50);

/** Formats 1200000 as "1,200,000". Days without records have no text. */
export const countText = (count: number): string =>
  count > 0 ? count.toLocaleString('en-US') : '';

/** The borders have the colour of the texts. Chart.js accepts a function here, but its types don't. */
const colour = ({ chart }: ScriptableScaleContext) => chart.options.color;
const border = { display: true, color: colour as unknown as string };

/** Draws a horizontal bar for each day. Long graphs are split into parts with the same scale. */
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
    return { config, height: `${part.length * rowHeight(labels.length)}px` };
  });
}
