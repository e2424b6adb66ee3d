import type { ChartConfiguration } from 'chart.js';
import { Dayjs } from '../../core/dates/dates';
import { BEHIND_BARS, partsOf } from '../../core/ui/chart-parts';
import { AssignmentFilters, LabelCounts } from '../records';

export const TABS = ['overview', 'graph_view'] as const;
export type Tab = (typeof TABS)[number];

/** The filters of the statistics, under the names that the server expects. */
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
    // The server only needs the class if no subject is chosen.
    ...(subject_id?.length || !batch_id ? { subject_id } : { batch_id }),
    employee_id,
    ...(date_range || !first
      ? { date_range: date_range ?? 7 }
      : { start_date: first, end_date: last }),
  };
}

/** Returns the key and the number for a text such as "Last 7 days". For a single day, there is no key. */
export function rangeText(start: Dayjs, end: Dayjs): { key?: string; count: number } | undefined {
  const days = end.diff(start, 'day');
  if (days < 0) return undefined;
  if (!days) return { count: 0 };
  return days > 31
    ? { key: 'assignment_reports_graphview.last_months', count: end.diff(start, 'month') }
    : { key: 'assignment_reports_graphview.last_days', count: days };
}

export const COLOURS = { published: 'rgba(46,150,255,1)', completed: 'rgba(12,184,20,1)' };

/** Heights in pixels. */
const ROW_HEIGHT = 50;
const SCALE_HEIGHT = 60;

/** Charts with two horizontal bars for each label. All parts of a long graph have the same scale. */
export function graphParts(
  statistics: Record<string, LabelCounts>,
  nameOf: (series: keyof typeof COLOURS) => string,
): { config: ChartConfiguration; height: string }[] {
  const rows = Object.entries(statistics);
  const countsOf = (part: typeof rows, name: keyof typeof COLOURS) =>
    part.map(([, counts]) => Number(counts[`${name}_assignments`] ?? 0));
  const highest = Math.max(1, ...countsOf(rows, 'completed'), ...countsOf(rows, 'published'));
  return partsOf(rows).map(({ part, first }) => ({
    height: `${part.length * ROW_HEIGHT + SCALE_HEIGHT}px`,
    config: {
      type: 'bar',
      data: {
        labels: part.map(([label]) => label),
        datasets: (['completed', 'published'] as const).map((name) => ({
          label: nameOf(name),
          data: countsOf(part, name),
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
          legend: { display: !first, position: 'top' },
          datalabels: {
            ...BEHIND_BARS,
            display: ({ dataset, dataIndex }) => !!dataset.data[dataIndex],
            clip: false,
            font: { size: 10 },
          },
        },
      },
    },
  }));
}
