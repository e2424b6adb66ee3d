import type { ChartConfiguration, ChartDataset } from 'chart.js';
// Only types: the code of this package loads with the first chart.
import type { Context } from 'chartjs-plugin-datalabels';
import { dayjs } from '../core/dates/dates';
import { Id } from '../core/models/model';

type Amounts = Record<string, Id>;

/**
 * The amounts for each day and series: `{ "2026-10-05": { Cash: 240 } }`. If there are no days, some
 * servers send an empty list.
 */
export type GraphData = Record<string, Amounts | null> | [];

export const CHART_COLOURS = {
  admission: { enquiry: '#4634f1', applicants: '#58af57', admissions: '#f14334' },
  fees: {
    pendingCourseWise: '#58af57',
    pendingBatchWise: '#548bd4',
    Cash: '#f14334',
    Cheque: '#91d596',
    'Online Payment': '#955fb4',
    DD: '#6dacff',
    'Card Payment': '#cddc39',
    Others: '#105362',
  },
  income: { income: '#58af57', expense: '#f14334' },
};

export interface Series {
  name: string;
  colour: string;
  /** One value for each day. Null if the day has none. */
  data: (number | null)[];
}

/** Sorts the days. The series are in the order of their first values. */
export function prepareDataSets(
  graph: GraphData,
  colours: Record<string, string>,
): { labels: string[]; series: Series[] } {
  const days = Object.entries(graph)
    .map(([day, amounts]): [string, Amounts] => [day, amounts ?? {}])
    .sort(([a], [b]) => dayjs(a).valueOf() - dayjs(b).valueOf());
  const names = [...new Set(days.flatMap(([, amounts]) => Object.keys(amounts)))];
  const others = names.filter((name) => !(name in colours));
  return {
    labels: days.map(([day]) => day),
    series: names.map((name) => ({
      name,
      colour: colours[name] ?? additionalColour(others.indexOf(name)),
      data: days.map(([, amounts]) => numberIn(amounts[name])),
    })),
  };
}

const numberIn = (amount?: Id) =>
  amount == null || amount === '' || isNaN(Number(amount)) ? null : Number(amount);

/** Schools can add payment methods. Each of them gets a different colour. */
const additionalColour = (index: number) =>
  `hsl(${(25 + 137.5 * index) % 360}, 55%, ${index % 2 ? 35 : 60}%)`;

/** Shortens an amount for an axis: 1250 becomes "1.3k". */
export function formatThousands(value: Id): Id {
  const number = typeof value === 'string' && /^\d+\.*\d*$/.test(value) ? parseFloat(value) : value;
  if (typeof number !== 'number' || Math.abs(number) <= 999) return number;
  const thousands = Math.round(Math.abs(number) / 100) / 10;
  return `${number < 0 ? '-' : ''}${thousands}k`;
}

/** Breaks a label with more than three words into lines of about 13 characters. */
export function wrapChartLabel(value: string): string | string[] {
  const words = value.split(' ');
  if (words.length <= 3) return value;
  const lines: string[] = [];
  let line: string[] = [];
  words.forEach((word, index) => {
    line.push(word);
    if (line.join(' ').length <= 13 && index < words.length - 1) return;
    lines.push(line.join(' '));
    line = [];
  });
  return lines;
}

const CHART_TOOLTIP_STYLE = {
  backgroundColor: '#fff',
  borderColor: '#ddd',
  borderWidth: 1,
  titleColor: '#F44336',
  bodyColor: '#F44336',
  footerColor: '#F44336',
  displayColors: false,
  cornerRadius: 3,
  filter: ({ raw }: { raw: unknown }) => raw !== null,
};

const datasetOf = ({ name, colour, data }: Series) => ({
  label: name,
  data,
  backgroundColor: colour,
});

/**
 * One bar for each day, with a part for each series. With a `maximum`, the bars are horizontal: a long
 * chart is several drawings, which need the same scale.
 */
export function barChart(labels: string[], series: Series[], maximum?: number): ChartConfiguration {
  const isHorizontal = maximum !== undefined;
  const amounts = {
    stacked: true,
    max: maximum,
    grid: { display: isHorizontal },
    ticks: { callback: formatThousands },
  };
  const days = { stacked: true, grid: { display: false }, ticks: { autoSkip: !isHorizontal } };
  return {
    type: 'bar',
    data: {
      labels: labels.map(wrapChartLabel),
      datasets: series.map((item) => ({ ...datasetOf(item), categoryPercentage: 0.6 })),
    },
    options: {
      indexAxis: isHorizontal ? 'y' : 'x',
      interaction: { mode: 'index', axis: isHorizontal ? 'y' : 'x', intersect: false },
      scales: isHorizontal
        ? { x: { ...amounts, position: 'top' }, y: days }
        : { x: days, y: amounts },
      plugins: { tooltip: CHART_TOOLTIP_STYLE },
    },
  };
}

/** The height of the label with the last value of a line, in pixels. */
const LABEL_HEIGHT = 20;

/**
 * If lines end close to each other, their labels must move apart. Returns the number of ends close
 * below this one, minus the number close above it. `ends` are the distances from the top, in pixels.
 */
export function labelShift(index: number, ends: (number | undefined)[]): number {
  const own = ends[index];
  if (own === undefined) return 0;
  return ends.reduce<number>((shift, end, other) => {
    if (other === index || end === undefined || Math.abs(end - own) >= LABEL_HEIGHT) return shift;
    return shift + (end > own || (end === own && other > index) ? 1 : -1);
  }, 0);
}

function labelShiftIn({ chart, datasetIndex }: Context): number {
  const ends = chart.data.datasets.map(({ data }) => {
    const last = data.findLast((value) => value !== null);
    return last === undefined ? undefined : chart.scales['y'].getPixelForValue(Number(last));
  });
  return labelShift(datasetIndex, ends);
}

/** One line for each series, with its last value at its end. */
export function lineChart(
  labels: string[],
  series: Series[],
  rotation?: number,
): ChartConfiguration {
  return {
    type: 'line',
    data: {
      labels: labels.map(wrapChartLabel),
      datasets: series.map((item): ChartDataset<'line'> => {
        const last = item.data.findLastIndex((value) => value !== null);
        const hasSingleValue = item.data.findIndex((value) => value !== null) === last;
        return {
          ...datasetOf(item),
          borderColor: item.colour,
          borderWidth: 2,
          // In a long chart, only lines are drawn. A single value has no line, so it needs a point.
          pointRadius: labels.length > 30 && !hasSingleValue ? 0 : 3,
          spanGaps: true,
          datalabels: { display: ({ dataIndex }) => dataIndex === last },
        };
      }),
    },
    options: {
      layout: { padding: { right: 48 } },
      interaction: { mode: 'index', intersect: false },
      scales: {
        x: { ticks: { minRotation: rotation, maxRotation: 45 } },
        y: { beginAtZero: true, ticks: { precision: 0, callback: formatThousands } },
      },
      plugins: {
        tooltip: CHART_TOOLTIP_STYLE,
        datalabels: {
          align: (context) => {
            const angle = -45 * Math.sign(labelShiftIn(context));
            return context.chart.scales['x'].options.reverse ? 180 - angle : angle;
          },
          offset: (context) => (Math.abs(labelShiftIn(context)) > 1 ? LABEL_HEIGHT * 0.7 : 4),
          clip: false,
          formatter: formatThousands,
          color: '#17292e',
          backgroundColor: '#fff',
          borderColor: '#ddd',
          borderWidth: 1,
          borderRadius: 3,
          font: { size: 10 },
          padding: 3,
        },
      },
    },
  };
}
