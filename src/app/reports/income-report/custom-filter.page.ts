import { Component, input, linkedSignal, signal } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { FilterFrame } from '../../core/ui/filter-frame';
import { FeeAccount } from '../models';
import { RangeField } from '../range-field';
import { DateRange } from '../ranges';
import { IncomeFilter, inDays } from './income-choice';

/** Chooses the days and the fee account of the income report. Closes with the filter, or with nothing. */
@Component({
  selector: 'page-custom-filter',
  imports: [FilterFrame, IonSelect, IonSelectOption, RangeField, TranslatorPipe],
  template: `
    <filter-frame
      (apply)="dialog.close(filter())"
      [canApply]="datachanged()"
      (clear)="change(defaults())"
    >
      <range-field
        [label]="'filter.date' | translator"
        [range]="filter().range"
        (rangeChange)="changeRange($event!)"
      />
      <ion-select
        labelPlacement="stacked"
        [interfaceOptions]="{ header: 'filter.fee_account' | translator }"
        [okText]="'alert.btn_ok' | translator"
        [cancelText]="'alert.btn_cancel' | translator"
        [value]="filter().accountId"
        (ionChange)="change({ accountId: $event.detail.value })"
      >
        <div slot="label">{{ 'filter.fee_account' | translator }}</div>
        @for (account of accounts(); track account.id) {
          <ion-select-option [value]="account.id">{{ account.name }}</ion-select-option>
        }
      </ion-select>
    </filter-frame>
  `,
})
export class CustomFilterPage {
  readonly dialog = new Dialog<IncomeFilter>();
  readonly accounts = input.required<FeeAccount[]>();
  /** The one in force, and the one that the report was opened with. */
  readonly current = input.required<IncomeFilter>();
  readonly defaults = input.required<IncomeFilter>();

  readonly filter = linkedSignal(() => this.current());
  readonly datachanged = signal(false);

  changeRange(range: DateRange): void {
    this.change({ range, days: inDays(range) });
  }

  change(part: Partial<IncomeFilter>): void {
    this.filter.update((filter) => ({ ...filter, ...part }));
    this.datachanged.set(true);
  }
}
