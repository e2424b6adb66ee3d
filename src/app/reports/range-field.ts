import { Component, computed, input, model } from '@angular/core';
import { dayjs } from '../core/dates/dates';
import { DateField } from '../core/ui/date-field';
import { DateRange, daysOf, rangeOf, rangeQuestion } from './ranges';

/** Shows a range of days, and asks for another: a pill in a bar or, with a label, a field. */
@Component({
  selector: 'range-field',
  imports: [DateField],
  template: `
    <date-field
      kind="range"
      [label]="label()"
      [required]="true"
      [value]="days()"
      [text]="text()"
      [question]="question()"
      (valueChange)="range.set(rangeOf($event))"
    />
  `,
  styles: `
    :host {
      display: block;
      font-size: 0.9em;
    }
  `,
})
export class RangeField {
  readonly range = model.required<DateRange | undefined>();
  readonly label = input('');
  readonly days = computed(() => daysOf(this.range()));
  readonly text = computed(() =>
    this.days()
      .split('/')
      .map((day) => day && dayjs(day).format('DD/MM/YY'))
      .join(' - '),
  );
  readonly question = rangeQuestion;
  readonly rangeOf = rangeOf;
}
