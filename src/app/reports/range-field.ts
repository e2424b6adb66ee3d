import { Component, computed, inject, input, model } from '@angular/core';
import { dayjs } from '../core/dates/dates';
import { Texts } from '../core/texts/texts.service';
import { DateField } from '../core/ui/date-field';
import { DateRange, daysOf, rangeOf, rangeQuestion } from './ranges';

/** A field for a range of days. Without a label, it is a pill for toolbars. */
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
      [placeholder]="placeholder()"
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
  readonly pattern = input('DD/MM/YY');
  /** Shown while the days are unknown. */
  readonly placeholder = input('');
  private readonly texts = inject(Texts);
  readonly days = computed(() => daysOf(this.range()));
  readonly text = computed(() => {
    const separator = this.label() ? this.texts.get('analytics_and_reports.reports.to') : '-';
    const days = this.days() ? this.days().split('/') : [];
    return days.map((day) => dayjs(day).format(this.pattern())).join(` ${separator} `);
  });
  readonly question = rangeQuestion;
  readonly rangeOf = rangeOf;
}
