import { TestBed } from '@angular/core/testing';
import type { DateQuestion } from './date-question';
import { answerOf, DateSheet, limitsOf, presetOf } from './date-sheet';

const now = '2026-12-23T14:05';

it.each<[string, DateQuestion, string, string]>([
  ['a day starts at today', {}, '2026-12-23', '14:05'],
  ['a day starts at the last possible day', { latest: '2026-12-20' }, '2026-12-20', '14:05'],
  ['a day starts at the first possible day', { earliest: '2027-01-04' }, '2027-01-04', '14:05'],
  ['a time starts at the current time', { kind: 'time' }, '2026-12-23', '14:05'],
  ['a given time stays', { kind: 'time', value: '07:30' }, '2026-12-23', '07:30'],
  [
    'a given time loses its seconds',
    { kind: 'date-time', value: '2026-10-05T09:05:30' },
    '2026-10-05',
    '09:05',
  ],
  ['a range starts without a day', { kind: 'range' }, '', ''],
])('%s', (_, question, days, time) => expect(presetOf(question, now)).toEqual({ days, time }));

it('limits the last day of a range by its first day, its length and the latest day', () => {
  const question: DateQuestion = { kind: 'range', latest: '2026-12-23', longest: 365 };
  expect(limitsOf(question, '')).toEqual({ min: '', max: '2026-12-23' });
  expect(limitsOf(question, '2026-03-28')).toEqual({ min: '2026-03-28', max: '2026-12-23' });
  expect(limitsOf(question, '2024-03-28')).toEqual({ min: '2024-03-28', max: '2025-03-28' });
});

it('applies a limit with a time only on its day', () => {
  const question: DateQuestion = { kind: 'date-time', earliest: now, latest: '2026-12-31' };
  expect(answerOf(question, '2026-12-23', '09:00')).toBe(now);
  expect(answerOf(question, '2026-12-24', '09:00')).toBe('2026-12-24T09:00');
  expect(answerOf(question, '2026-12-31', '23:59')).toBe('2026-12-31T23:59');
});

it('closes a moment after a tap on a day, so that the user can still correct it', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sheet = TestBed.createComponent(DateSheet);
  sheet.componentRef.setInput('question', {});
  const { dialog } = sheet.componentInstance;
  const close = vi.spyOn(dialog, 'close');
  sheet.componentInstance.chooseDays('2026-12-21');
  vi.advanceTimersByTime(200);
  sheet.componentInstance.chooseDays('2026-12-22');
  vi.advanceTimersByTime(200);
  expect(close).not.toHaveBeenCalled();
  vi.advanceTimersByTime(200);
  expect(close.mock.calls).toEqual([['2026-12-22']]);
});
