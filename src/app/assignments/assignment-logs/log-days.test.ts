import { sortedByDay, groupLogData } from './log-days';

const log = (day: number, log_text: string) => ({
  log_text,
  created_at: `2026-03-0${day}T23:50:00+03:00`,
});

it('groups the entries of a page by day, and continues the last day of the page before', () => {
  const pages = [
    [log(5, 'a'), log(4, 'b'), log(5, 'c')],
    [log(4, 'd'), log(5, 'e'), log(4, 'f')],
  ];
  const days = groupLogData(pages.flatMap(sortedByDay));
  expect(
    days.map(({ key, value }) => [key, value.map((entry) => entry.log_text).join('')]),
  ).toEqual([
    ['2026-03-05', 'ac'],
    ['2026-03-04', 'bdf'],
    ['2026-03-05', 'e'],
  ]);
});

it('shows all entries, also if one of them has no date', () => {
  const logs = [log(5, 'a'), { log_text: 'b', created_at: null }, log(5, 'c')];
  expect(groupLogData(sortedByDay(logs)).map(({ key, value }) => [key, value.length])).toEqual([
    ['2026-03-05', 2],
    ['', 1],
  ]);
});
