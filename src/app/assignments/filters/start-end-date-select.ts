/*
 * Edits the two days of one range object through two date fields. Each change sets a new object in
 * which the other day is kept. An emptied field is stored as null, and a null or missing day is
 * shown as an empty text.
 */
import { Component, input, model } from '@angular/core';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DateField } from '../../core/ui/date-field';

interface Dates {
  startDate?: string | null;
  endDate?: string | null;
}

/** Lets the user choose the first and the last day of a range. */
@Component({
  selector: 'start-end-date-select',
  imports: [DateField, TranslatorPipe],
  template: `
    <date-field
      [label]="'date_range_select.start_date' | translator"
      [latest]="latest()"
      [value]="selection().startDate ?? ''"
      (valueChange)="selection.set({ ...selection(), startDate: $event || null })"
    />
    <date-field
      [label]="'date_range_select.end_date' | translator"
      [latest]="latest()"
      [value]="selection().endDate ?? ''"
      (valueChange)="selection.set({ ...selection(), endDate: $event || null })"
    />
  `,
})
export class StartEndDateSelectComponent {
  readonly selection = model.required<Dates>();
  /**
   * Passed to both fields as their latest day. It is undefined if the parent sets none.
   */
  readonly latest = input<string>();
}
