import { Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { assertSuccessFlag } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { AdminReportsProvider } from '../admin-reports.provider';
import { moneyWriter } from '../amounts';
import { CHART_COLOURS } from '../charts';
import { knownCodes } from '../failures';
import { accountQuery, ALL_ACCOUNTS, IncomeReportState } from '../income-report/income-choice';
import { FeeAccount } from '../models';
import { DateRange } from '../ranges';
import { CardStyle, ChartCard } from './chart-card';
import { RangeFigures } from './range-figures';

/** The income and the expenses of the school by day, for one fee account or for all. */
@Component({
  selector: 'income-overview',
  imports: [ChartCard, ChoiceField, LoadEnd, TranslatorPipe],
  template: `
    <chart-card
      [source]="source"
      [look]="look"
      [canOpenReports]="!!(feeAccounts.value() || feeAccounts.error())"
      (openReports)="goToReports($event)"
    >
      <choice-field
        pill
        interface="alert"
        label="income.fee"
        [options]="accounts()"
        [value]="accountId()"
        (valueChange)="accountId.set($event!)"
      />
      <load-end
        [of]="source.figures.error() ? [] : feeAccounts"
        [quiet]="'income.fee' | translator"
      />
      <dl>
        <div>
          <dd>
            <bdi>{{ money(source.figures.value()?.totals?.total_income) }}</bdi>
          </dd>
          <dt>{{ 'income.income' | translator }}</dt>
        </div>
        <div>
          <dd>
            <bdi>{{ money(source.figures.value()?.totals?.total_expense) }}</bdi>
          </dd>
          <dt>{{ 'income.expense' | translator }}</dt>
        </div>
      </dl>
    </chart-card>
  `,
  styleUrl: './totals.css',
})
export class IncomeOverviewComponent {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  readonly money = moneyWriter();

  readonly feeAccounts = load({
    stream: () =>
      this.adminReports.feeAccounts().pipe(
        map(assertSuccessFlag),
        map(({ data }) => data ?? []),
      ),
    ...knownCodes,
    forbidden: 'stay',
  });
  readonly accounts = computed((): FeeAccount[] => [
    { id: ALL_ACCOUNTS, name: this.texts.get('income.all_accounts') },
    ...(this.feeAccounts.value() ?? []),
  ]);
  readonly accountId = signal<Id>(ALL_ACCOUNTS);

  readonly source = new RangeFigures({
    stream: (query) => this.adminReports.incomeExpenseGraphData(query),
    read: ({ data, current_financial_year }) => ({
      totals: data?.statistics,
      graph: data?.graph_data,
      year: current_financial_year,
    }),
    filter: () => accountQuery(this.accountId()),
    list: this.feeAccounts,
  });
  readonly look: CardStyle = {
    chips: [
      'income.filter_days',
      'income.filter_days',
      'income.filter_months',
      'income.fy',
      'income.custom',
    ],
    reports: 'income.reports',
    empty: 'income.no_data',
    datePattern: 'D MMM YY',
    type: 'line',
    colours: CHART_COLOURS.income,
  };

  goToReports(dateRange?: DateRange): void {
    const feeAccounts = this.accounts();
    const state: IncomeReportState = {
      selectedAccount: feeAccounts.find(({ id }) => id === this.accountId())!,
      filters: this.source.query(),
      dateRange,
      feeAccounts,
    };
    void this.navigation.navigateForward('/income-report', { state });
  }
}
