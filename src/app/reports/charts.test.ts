/*
 * Checks the chart helpers without drawing: short amounts, label lines, series made from days, and
 * the rules for points and end labels. The chart functions return plain configurations, so the
 * tests read datasets and call their callbacks directly.
 */
import {
  barChart,
  formatThousands,
  lineChart,
  prepareDataSets,
  labelShift,
  wrapChartLabel,
} from './charts';

// 1250 is 12.5 hundreds, which rounds to 13 and gives "1.3k". 999.5 is already above the limit of
// 999, so it becomes "1k". The comma in "1,200" keeps it from being read as a number.
it.each([
  [999, 999],
  [1000, '1k'],
  [1049, '1k'],
  [1250, '1.3k'],
  [999.5, '1k'],
  [-1500, '-1.5k'],
  [1_000_000, '1000k'],
  ['12.50', 12.5],
  ['2500', '2.5k'],
  ['1,200', '1,200'],
  ['', ''],
])('shortens the amount %j to %j', (amount, text) => expect(formatThousands(amount)).toBe(text));

// "four more tiny" has 14 characters, so the line ends after "tiny". The last word always ends a
// line, and three words stay a string, whatever their length.
it.each([
  ['Extraordinarily long words', 'Extraordinarily long words'],
  ['four more tiny word', ['four more tiny', 'word']],
  ['a b c d', ['a b c d']],
])('breaks the label "%s" into lines', (label, lines) =>
  expect(wrapChartLabel(label)).toEqual(lines),
);

describe('the data of a chart', () => {
  const graph = {
    '2026-10-07': { Voucher: 3, Cash: '12.5' },
    '2026-10-05': { Cash: 4, Barter: '1,500.00' },
    '2026-10-06': { Tokens: 5 },
    '2026-10-08': null,
  };
  const { labels, series } = prepareDataSets(graph, { Cash: '#f14334' });

  it('has one value for each day, and sorts the days', () => {
    expect(labels).toEqual(['2026-10-05', '2026-10-06', '2026-10-07', '2026-10-08']);
    expect(Object.fromEntries(series.map(({ name, data }) => [name, data]))).toEqual({
      Cash: [4, null, 12.5, null],
      Barter: [null, null, null, null],
      Tokens: [null, 5, null, null],
      Voucher: [null, null, 3, null],
    });
    // The order follows the sorted days, not the input: Cash and Barter first appear on the 5th,
    // Tokens on the 6th, Voucher on the 7th.
    expect(series.map(({ name }) => name)).toEqual(['Cash', 'Barter', 'Tokens', 'Voucher']);
  });

  it('has a different colour for each series, also for those that a school has added', () => {
    expect(series[0].colour).toBe('#f14334');
    expect(new Set(series.map(({ colour }) => colour)).size).toBe(4);
  });

  it('has a label for the last value of each line, but none for bars', () => {
    const labelled = lineChart(labels, series).data.datasets.map(({ data, datalabels }) => {
      const display = datalabels?.display as (context: object) => unknown;
      return data.filter((_, dataIndex) => display({ dataIndex }));
    });
    // Barter has no readable amount, so its last index is -1, which matches no point.
    expect(labelled).toEqual([[12.5], [], [5], [3]]);
    expect(barChart(labels, series).data.datasets[0].datalabels).toBeUndefined();
  });
});

// The first series has one value. The third has none: its first and last index are both -1, so it
// counts as single too.
it('draws points for a series with a single value, even in a long chart', () => {
  const days = Array.from({ length: 60 }, (_, day) => `day ${day}`);
  const series = [[5, null], [null, 7, 8], []].map((values, index) => ({
    name: `${index}`,
    colour: 'red',
    data: days.map((_, day) => values[day] ?? null),
  }));
  const { datasets } = lineChart(days, series).data;
  expect(datasets.map((dataset) => 'pointRadius' in dataset && !!dataset.pointRadius)).toEqual([
    true,
    false,
    true,
  ]);
});

// Labels less than 20 pixels apart affect each other. At equal heights the index decides: the
// first of three has two "below" it and gets 2, the middle one gets 1 - 1 = 0.
it.each([
  [
    [10, 200],
    [0, 0],
  ],
  [
    [100, 110],
    [1, -1],
  ],
  [
    [110, 100],
    [-1, 1],
  ],
  [
    [100, 100, 100],
    [2, 0, -2],
  ],
  [
    [100, undefined, 100],
    [1, 0, -1],
  ],
])('moves the labels apart when lines end at the heights %j', (ends, shifts) =>
  expect(ends.map((_, index) => labelShift(index, ends))).toEqual(shifts),
);

// The outer brackets hold the arguments of one run, so `[[]]` passes an empty list as the graph.
it.each([[[]], [{}]])('returns no series for %j', (graph) =>
  expect(prepareDataSets(graph as [], {})).toEqual({ labels: [], series: [] }),
);
