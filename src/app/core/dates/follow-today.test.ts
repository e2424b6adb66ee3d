import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { followToday } from './follow-today';

it('changes the day at midnight if the page shows today and allows the change', () => {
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
