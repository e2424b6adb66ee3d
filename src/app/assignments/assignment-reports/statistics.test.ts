import { dayjs } from '../../core/dates/dates';
import { AssignmentFilters } from '../records';
import { graphParts, rangeText, queryOf } from './statistics';

it.each<[AssignmentFilters, object]>([
  [
    { submission_type: ['all'], subject_id: [], batch_id: null },
    { submission_type: [], subject_id: [], date_range: 7 },
  ],
  [
    { subject_id: [7], batch_id: 12, employee_id: [51] },
    { subject_id: [7], employee_id: [51], date_range: 7 },
  ],
  [
    { subject_id: [], batch_id: 12, date_range: 30 },
    { batch_id: 12, date_range: 30 },
  ],
  [
    { start_date: null, end_date: '2026-12-05' },
    { start_date: '2026-12-05', end_date: '2026-12-05' },
  ],
])('queries the graph with the filters %o', (filters, expected) => {
  expect(queryOf('graph_view', filters)).toEqual(expected);
});

it('filters the overview only by submission type', () =>
  expect(queryOf('overview', { submission_type: ['offline'], subject_id: [7] })).toEqual({
    submission_type: ['offline'],
  }));

it.each([
  ['2026-03-05', undefined],
  ['2026-03-06', { count: 0 }],
  ['2026-03-07', { key: 'assignment_reports_graphview.last_days', count: 1 }],
  // Summer time starts in this range.
  ['2026-04-06', { key: 'assignment_reports_graphview.last_days', count: 31 }],
  ['2026-05-05', { key: 'assignment_reports_graphview.last_months', count: 1 }],
])('names the length of the range from 6 March to %s', (end, expected) =>
  expect(rangeText(dayjs('2026-03-06'), dayjs(end))).toEqual(expected),
);

it('splits a long graph into parts with the same scale', () => {
  const days = Array.from({ length: 31 }, (_, day) => [
    `Day ${day}`,
    { completed_assignments: day },
  ]);
  const statistics = Object.fromEntries(days) as Record<string, object>;
  const [first, second] = graphParts(statistics, (name) => name);
  expect(first.config.data.labels).toHaveLength(16);
  expect(second.config.data.labels?.at(-1)).toBe('Day 30');
  expect(second.config.data.datasets.map(({ data }) => data.at(-1))).toEqual([30, 0]);
  expect(first.config.options?.scales?.['x']?.max).toBe(30);
});
