import type { ChartConfiguration } from 'chart.js';
// For the types of `datalabels`; the code comes with the first chart.
import type {} from 'chartjs-plugin-datalabels';
import { Dayjs } from '../../core/dates/dates';
import { AssignmentFilters, LabelCounts } from '../records';

export const TABS = ['overview', 'graph_view'] as const;
export type Tab = (typeof TABS)[number];

/** What narrows the figures, under the names that the server knows. */
export type StatisticsQuery = Pick<
  AssignmentFilters,
  | 'submission_type'
  | 'subject_id'
  | 'batch_id'
  | 'employee_id'
  | 'date_range'
  | 'start_date'
  | 'end_date'
>;

export const LAST_WEEK: StatisticsQuery = { date_range: 7 };

export function queryOf(tab: Tab, filters: AssignmentFilters): StatisticsQuery {
  const { subject_id, batch_id, employee_id, date_range, start_date, end_date } = filters;
  const submission_type = filters.submission_type?.filter((type) => type !== 'all');
  if (tab === 'overview') return { submission_type };
  const first = start_date || end_date;
  const last = end_date || start_date;
  return {
    submission_type,
    // Subjects narrow more than their class does.
    ...(subject_id?.length || !batch_id ? { subject_id } : { batch_id }),
    employee_id,
    ...(date_range || !first
      ? { date_range: date_range ?? 7 }
      : { start_date: first, end_date: last }),
  };
}

/** How long the range is, as a key and the number in its text; one day has neither. */
export function lengthOf(start: Dayjs, end: Dayjs): { key?: string; count: number } | undefined {
  const days = end.diff(start, 'day');
  if (days < 0) return undefined;
  if (!days) return { count: 0 };
  return days > 31
    ? { key: 'assignment_reports_graphview.last_months', count: end.diff(start, 'month') }
    : { key: 'assignment_reports_graphview.last_days', count: days };
}

export const COLOURS = { published: 'rgba(46,150,255,1)', completed: 'rgba(12,184,20,1)' };

/** So many labels make one drawing: a year in one would take seconds. */
const PART = 30;
const LABEL = 50;
const SCALE = 60;

/** Two lying bars for each label, in charts that follow each other. */
export function graphParts(
  statistics: Record<string, LabelCounts>,
  nameOf: (series: keyof typeof COLOURS) => string,
): { config: ChartConfiguration; height: number }[] {
  const rows = Object.entries(statistics);
  const seriesOf = (some: typeof rows, name: keyof typeof COLOURS) =>
    some.map(([, counts]) => Number(counts[`${name}_assignments`] ?? 0));
  const highest = Math.max(1, ...seriesOf(rows, 'completed'), ...seriesOf(rows, 'published'));
  return Array.from({ length: Math.ceil(rows.length / PART) }, (_, index) => {
    const some = rows.slice(index * PART, (index + 1) * PART);
    return {
      height: some.length * LABEL + SCALE,
      config: {
        type: 'bar',
        data: {
          labels: some.map(([label]) => label),
          datasets: (['completed', 'published'] as const).map((name) => ({
            label: nameOf(name),
            data: seriesOf(some, name),
            backgroundColor: COLOURS[name],
            barThickness: 10,
            barPercentage: 1,
          })),
        },
        options: {
          indexAxis: 'y',
          layout: { padding: { right: 32 } },
          scales: {
            x: { position: 'top', max: highest, ticks: { precision: 0 } },
            y: { grid: { display: false }, ticks: { autoSkip: false } },
          },
          plugins: {
            legend: { display: !index, position: 'top' },
            datalabels: {
              display: ({ dataset, dataIndex }) => !!dataset.data[dataIndex],
              // For the plug-in, a bar ends at its right.
              anchor: ({ chart }) => (chart.scales['x'].options.reverse ? 'start' : 'end'),
              align: ({ chart }) => (chart.scales['x'].options.reverse ? 'left' : 'right'),
              clip: false,
              font: { size: 10 },
            },
          },
        },
      },
    };
  });
}
