import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { followToday } from './follow-today';

it('changes the day at midnight if the page shows today, or later if it has unsaved changes', () => {
  const returnOn = (day: string) => {
    vi.setSystemTime(`${day}T07:30`);
    document.dispatchEvent(new Event('visibilitychange'));
    TestBed.tick();
  };
  onTestFinished(() => void vi.useRealTimers());
  returnOn('2026-10-05');
  const days = ['2026-10-05', '2026-10-02', '2026-10-05'].map((day) => signal(day));
  const shown = () => days.map((day) => day());
  let isSaved = false;
  TestBed.runInInjectionContext(() =>
    days.forEach((day, index) => followToday(day, () => index < 2 || isSaved)),
  );
  TestBed.tick();
  returnOn('2026-10-06');
  expect(shown()).toEqual(['2026-10-06', '2026-10-02', '2026-10-05']);

  isSaved = true;
  returnOn('2026-10-06');
  expect(shown()).toEqual(['2026-10-06', '2026-10-02', '2026-10-06']);
  // The user looks at the day before.
  days[2].set('2026-10-05');
  TestBed.tick();
  returnOn('2026-10-06');
  expect(shown()).toEqual(['2026-10-06', '2026-10-02', '2026-10-05']);
});
