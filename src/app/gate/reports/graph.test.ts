import { countText, graphOf } from './graph';

it.each([
  [0, ''],
  [1000, '1,000'],
  [1200000, '1,200,000'],
])('formats %i as "%s"', (count, text) => expect(countText(count)).toBe(text));

it.each([
  [1, ['50px']],
  [5, ['250px']],
  [6, ['210px']],
  [31, ['560px', '525px']],
])('draws %i days in charts with the heights %j', (count, heights) => {
  const days = Array.from({ length: count }, (_, day) => String(day));
  const parts = graphOf(days, days.map(Number));
  expect(parts.map(({ height }) => height)).toEqual(heights);
  expect(parts.flatMap(({ config }) => config.data.datasets[0].data)).toEqual(days.map(Number));
  for (const { config } of parts)
    expect(config.options?.scales?.['x']).toMatchObject({ suggestedMax: count });
});
