/*
 * Clicks through two date fields, one bound to a signal form and one to a plain signal, with a
 * stub in place of the picker. The stub records each question and replies with the next prepared
 * answer, so the order of the clicks decides which answer a field gets.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form, FormField, required } from '@angular/forms/signals';
import { DateField } from './date-field';
import { DatePicker } from './date-picker';
import type { DateQuestion } from './date-question';

@Component({
  imports: [DateField, FormField],
  template: `
    <date-field label="Due date" kind="date-time" [formField]="fields.due" />
    <date-field [(value)]="day" latest="2026-12-23" />
  `,
})
class TestForm {
  /**
   * The field for this day has no label, so its question isn't optional, although nothing requires
   * a value.
   */
  readonly day = signal('2026-12-22');
  readonly fields = form(signal({ due: '' }), (fields) => required(fields.due));
}

it('changes a date, in a form and in a toolbar, but not if the user cancels', async () => {
  const questions: DateQuestion[] = [];
  const answers = [undefined, '2026-12-31T07:30', '2026-12-01'];
  // `push` returns the new length: the first question gives 1 - 1 = 0 and gets `undefined`, a
  // cancelled choice.
  const pick = (question: DateQuestion) => Promise.resolve(answers[questions.push(question) - 1]);
  TestBed.configureTestingModule({ providers: [{ provide: DatePicker, useValue: { pick } }] });
  const page = TestBed.createComponent(TestForm);
  const { fields, day } = page.componentInstance;
  await page.whenStable();
  const [field, pill] = (page.nativeElement as HTMLElement).querySelectorAll('button');

  field.click();
  await page.whenStable();
  expect(fields.due().value()).toBe('');
  expect(fields.due().touched()).toBe(true);
  field.click();
  await page.whenStable();
  expect(fields.due().value()).toBe('2026-12-31T07:30');
  expect(field.textContent).toContain('31/12/2026 07:30 AM');

  pill.click();
  await page.whenStable();
  expect(day()).toBe('2026-12-01');
  expect(pill.textContent).toContain('01 Dec 2026');
  // The user can't clear a required field.
  expect(questions.map(({ optional, latest }) => ({ optional, latest }))).toEqual([
    { optional: false, latest: undefined },
    { optional: false, latest: undefined },
    { optional: false, latest: '2026-12-23' },
  ]);
});
