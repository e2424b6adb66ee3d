import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { dayText } from '../core/dates/dates';
import { today } from '../core/dates/today';
import { followToday, getValidDateForPicker, localDay, normalizeDate } from './days';

const now = dayText(today());

it.each([
  ['٢٠٢٤-٠٥-٠٣', '2024-05-03'],
  ['\u200f2024-05-03 ', '2024-05-03'],
  ['२०२४-०५-०३', '२०२४-०५-०३'],
  [undefined, ''],
])('sends %j as %j', (date, sent) => expect(normalizeDate(date)).toBe(sent));

it.each([
  ['2024-05-03', '2024-05-03', '2024-05-03'],
  ['٠٣-٠٥-٢٠٢٤', '2024-05-03', '2024-05-03'],
  ['2024/05/03', now, '2024-05-03'],
  // Shortly after midnight here, it is still the day before at the server.
  [new Date(2024, 4, 3, 0, 30).toISOString(), now, '2024-05-03'],
  ['soon', now, now],
  ['', now, now],
])('reads %j as %s in the picker, and as %s from another page', (date, picked, local) => {
  expect(getValidDateForPicker(date)).toBe(picked);
  expect(localDay(date)).toBe(local);
});

it('goes on with the day on a page that shows today, unless something would be lost', () => {
  const wakeUpOn = (day: string) => {
    vi.setSystemTime(`${day}T07:30`);
    document.dispatchEvent(new Event('visibilitychange'));
    TestBed.tick();
  };
  onTestFinished(() => void vi.useRealTimers());
  wakeUpOn('2026-10-05');
  const days = ['2026-10-05', '2026-10-02', '2026-10-05'].map((day) => signal(day));
  TestBed.runInInjectionContext(() =>
    days.forEach((day, index) => followToday(day, () => index < 2)),
  );
  TestBed.tick();
  wakeUpOn('2026-10-06');
  expect(days.map((day) => day())).toEqual(['2026-10-06', '2026-10-02', '2026-10-05']);
});
