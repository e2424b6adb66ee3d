import { gathered, groupLogData } from './log-days';

const log = (day: number, log_text: string) => ({
  log_text,
  created_at: `2026-03-0${day}T23:50:00+03:00`,
});

it('files entries under the days of the server; only the first day of a page joins the last one above', () => {
  const pages = [
    [log(5, 'a'), log(4, 'b'), log(5, 'c')],
    [log(4, 'd'), log(5, 'e'), log(4, 'f')],
  ];
  const days = groupLogData(pages.flatMap(gathered));
  expect(days.map(({ key, value }) => [key, value.map((one) => one.log_text).join('')])).toEqual([
    ['2026-03-05', 'ac'],
    ['2026-03-04', 'bdf'],
    ['2026-03-05', 'e'],
  ]);
});

it('hides no entry behind one without a date', () => {
  const logs = [log(5, 'a'), { log_text: 'b', created_at: null }, log(5, 'c')];
  expect(groupLogData(gathered(logs)).map(({ key, value }) => [key, value.length])).toEqual([
    ['2026-03-05', 2],
    ['', 1],
  ]);
});
