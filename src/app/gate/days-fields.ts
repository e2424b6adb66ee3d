import { Component, model } from '@angular/core';
import { today } from '../core/dates/today';
import { dayText } from '../core/dates/dates';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { DateField } from '../core/ui/date-field';

/** Fields for the first and the last day of a range up to today: `<days-fields [(from)]="from" [(to)]="to" />` */
@Component({
  selector: 'days-fields',
  imports: [DateField, TranslatorPipe],
  template: `
    <date-field
      class="mandatory"
      [required]="true"
      [label]="'filter_modal.from_date' | translator"
      [latest]="latest"
      [value]="from()"
      (valueChange)="setFrom($event)"
    />
    <date-field
      class="mandatory"
      [required]="true"
      [label]="'filter_modal.to_date' | translator"
      [earliest]="from()"
      [latest]="latest"
      [(value)]="to"
    />
  `,
  styles: ':host { display: contents }',
})
export class DaysFields {
  readonly from = model.required<string>();
  readonly to = model.required<string>();
  readonly latest = dayText(today());

  /** Clears the last day if it is before the new first day: no record could match such a range. */
  setFrom(day: string): void {
    this.from.set(day);
    if (this.to() < day) this.to.set('');
  }
}
