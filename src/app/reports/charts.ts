import type { ChartConfiguration, ChartDataset } from 'chart.js';
// Types alone: the code comes with the first chart.
import type { Context } from 'chartjs-plugin-datalabels';
import { dayjs } from '../core/dates/dates';
import { Id } from '../core/models/model';

type Amounts = Record<string, Id>;

/** Amounts by day and by series: `{ "2026-10-05": { Cash: 240 } }`. Without a day, some servers send a list. */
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
  /** One for each day; null where it has none. */
  data: (number | null)[];
}

/** The days in their order, and the series as they first occur. */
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
      colour: colours[name] ?? furtherColour(others.indexOf(name)),
      data: days.map(([, amounts]) => numberIn(amounts[name])),
    })),
  };
}

const numberIn = (amount?: Id) =>
  amount == null || amount === '' || isNaN(Number(amount)) ? null : Number(amount);

/** Schools have ways to pay of their own: no two look alike. */
const furtherColour = (index: number) =>
  `hsl(${(25 + 137.5 * index) % 360}, 55%, ${index % 2 ? 35 : 60}%)`;

/** The text on an axis of amounts: 1250 is "1.3k". */
export function formatThousands(value: Id): Id {
  const number = typeof value === 'string' && /^\d+\.*\d*$/.test(value) ? parseFloat(value) : value;
  if (typeof number !== 'number' || Math.abs(number) <= 999) return number;
  const thousands = Math.round(Math.abs(number) / 100) / 10;
  return `${number < 0 ? '-' : ''}${thousands}k`;
}

/** Breaks a label of more than three words into lines of about 13 letters. */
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

/** One bar a day, with a part for each series; lying ones need a common `maximum` where they follow in parts. */
export function barChart(labels: string[], series: Series[], maximum?: number): ChartConfiguration {
  const isLying = maximum !== undefined;
  const amounts = {
    stacked: true,
    max: maximum,
    grid: { display: isLying },
    ticks: { callback: formatThousands },
  };
  const days = { stacked: true, grid: { display: false }, ticks: { autoSkip: !isLying } };
  return {
    type: 'bar',
    data: {
      labels: labels.map(wrapChartLabel),
      datasets: series.map((one) => ({ ...datasetOf(one), categoryPercentage: 0.6 })),
    },
    options: {
      indexAxis: isLying ? 'y' : 'x',
      interaction: { mode: 'index', axis: isLying ? 'y' : 'x', intersect: false },
      scales: isLying ? { x: { ...amounts, position: 'top' }, y: days } : { x: days, y: amounts },
      plugins: { tooltip: CHART_TOOLTIP_STYLE },
    },
  };
}

/** How high the last value of a line is, written at its end. */
const VALUE_HEIGHT = 20;

/**
 * Where lines end close to each other, their last values make room: how many ends lie close below one,
 * less those close above it. `ends` are heights on the screen, from its top.
 */
export function roomFor(index: number, ends: (number | undefined)[]): number {
  const own = ends[index];
  if (own === undefined) return 0;
  return ends.reduce<number>((room, end, other) => {
    if (other === index || end === undefined || Math.abs(end - own) >= VALUE_HEIGHT) return room;
    return room + (end > own || (end === own && other > index) ? 1 : -1);
  }, 0);
}

function roomIn({ chart, datasetIndex }: Context): number {
  const ends = chart.data.datasets.map(({ data }) => {
    const last = data.findLast((value) => value !== null);
    return last === undefined ? undefined : chart.scales['y'].getPixelForValue(Number(last));
  });
  return roomFor(datasetIndex, ends);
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
      datasets: series.map((one): ChartDataset<'line'> => {
        const last = one.data.findLastIndex((value) => value !== null);
        const isAlone = one.data.findIndex((value) => value !== null) === last;
        return {
          ...datasetOf(one),
          borderColor: one.colour,
          borderWidth: 2,
          // A line needs two of them.
          pointRadius: labels.length > 30 && !isAlone ? 0 : 3,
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
            const turn = -45 * Math.sign(roomIn(context));
            return context.chart.scales['x'].options.reverse ? 180 - turn : turn;
          },
          offset: (context) => (Math.abs(roomIn(context)) > 1 ? VALUE_HEIGHT * 0.7 : 4),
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
