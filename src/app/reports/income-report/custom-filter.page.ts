import { Component, input, linkedSignal, signal } from '@angular/core';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { FilterFrame } from '../../core/ui/filter-frame';
import { FeeAccount } from '../models';
import { RangeField } from '../range-field';
import { DateRange } from '../ranges';
import { IncomeFilter, daysQuery } from './income-choice';

/** Lets the user choose the days and the fee account of the income report. Closes with undefined if cancelled. */
@Component({
  selector: 'page-custom-filter',
  imports: [ChoiceField, FilterFrame, RangeField, TranslatorPipe],
  template: `
    <filter-frame
      (apply)="dialog.close(filter())"
      [canApply]="datachanged()"
      (clear)="change(defaults())"
    >
      <range-field
        [label]="'filter.date' | translator"
        [range]="filter().range"
        [placeholder]="'income.fy' | translator"
        (rangeChange)="changeRange($event!)"
      />
      <choice-field
        interface="alert"
        label="filter.fee_account"
        [options]="accounts()"
        [value]="filter().accountId"
        (valueChange)="change({ accountId: $event })"
      />
    </filter-frame>
  `,
})
export class CustomFilterPage {
  readonly dialog = new Dialog<IncomeFilter>();
  readonly accounts = input.required<FeeAccount[]>();
  /** The applied filter, and the filter when the report opened. */
  readonly current = input.required<IncomeFilter>();
  readonly defaults = input.required<IncomeFilter>();

  readonly filter = linkedSignal(() => this.current());
  readonly datachanged = signal(false);

  changeRange(range: DateRange): void {
    this.change({ range, days: daysQuery(range) });
  }

  change(part: Partial<IncomeFilter>): void {
    this.filter.update((filter) => ({ ...filter, ...part }));
    this.datachanged.set(true);
  }
}
