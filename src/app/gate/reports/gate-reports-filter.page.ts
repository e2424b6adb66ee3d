import { Component, computed, input, linkedSignal } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { FilterFrame } from '../../core/ui/filter-frame';
import { DaysFields } from '../days-fields';
import { NO_FILTER, ReportFilter, View } from './report';

/** The filter of a report. Closes with the new filter, or with undefined if cancelled. */
@Component({
  selector: 'page-gate-reports-filter',
  imports: [DaysFields, FilterFrame, IonInput, IonRadio, IonRadioGroup, TranslatorPipe],
  template: `
    <filter-frame
      applyText="button.apply"
      [canApply]="canClear() && hasDays()"
      [canClear]="canClear()"
      (apply)="dialog.close(result())"
      (clear)="dialog.close(NO_FILTER)"
    >
      <h2 id="date-range">{{ 'gate_reports.date_range' | translator }}</h2>
      <ion-radio-group
        aria-labelledby="date-range"
        [value]="dateRange()"
        (ionChange)="filterChange($event.detail.value)"
      >
        @for (range of ranges; track range) {
          <ion-radio
            justify="start"
            labelPlacement="end"
            [value]="range"
            (click)="filterChange(range)"
          >
            {{ 'gate_reports.' + range | translator }}
          </ion-radio>
        }
      </ion-radio-group>
      @if (dateRange() === 'custom') {
        <days-fields [(from)]="fromDate" [(to)]="toDate" />
      }
      @if (type() === 'tableView') {
        <ion-input
          labelPlacement="stacked"
          [label]="'gate_reports.user_name' | translator"
          [value]="userName()"
          (ionInput)="userName.set($event.detail.value ?? '')"
        />
      }
    </filter-frame>
  `,
  styles: `
    h2 {
      margin: 0;
      font-size: var(--text-m);
    }
    ion-radio-group {
      display: flex;
      flex-wrap: wrap;
      margin-block-end: var(--space-m);
    }
    ion-radio {
      flex: 1 0 25%;
    }
  `,
})
export class GateReportsFilterPage {
  readonly dialog = new Dialog<ReportFilter>();
  readonly type = input.required<View>();
  readonly filterValues = input.required<ReportFilter>();

  readonly dateRange = linkedSignal(() => this.filterValues().dateRange);
  readonly fromDate = linkedSignal(() => this.filterValues().startDate);
  readonly toDate = linkedSignal(() => this.filterValues().endDate);
  readonly userName = linkedSignal(() => this.filterValues().userName);
  readonly ranges = ['today', 'week', 'custom'] as const;
  readonly NO_FILTER = NO_FILTER;

  readonly canClear = computed(() => !!(this.dateRange() || this.userName()));
  readonly hasDays = computed(
    () => this.dateRange() !== 'custom' || !!(this.fromDate() && this.toDate()),
  );
  readonly result = computed((): ReportFilter => {
    const isCustom = this.dateRange() === 'custom';
    return {
      dateRange: this.dateRange(),
      startDate: isCustom ? this.fromDate() : '',
      endDate: isCustom ? this.toDate() : '',
      userName: this.userName(),
    };
  });

  /** Each tap on "Custom" clears both days, even if this range is already chosen. */
  filterChange(range: 'today' | 'week' | 'custom'): void {
    this.dateRange.set(range);
    if (range !== 'custom') return;
    this.fromDate.set('');
    this.toDate.set('');
  }
}
