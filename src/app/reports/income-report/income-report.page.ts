import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { funnelOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { Modals } from '../../core/feedback/modals';
import { assertSuccessFlag } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { SchoolService } from '../../core/school/school.service';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { AdminReportsProvider } from '../admin-reports.provider';
import { difference } from '../amounts';
import { serverMessages } from '../failures';
import { FinanceCategory } from '../models';
import { CustomTableComponent, ReportGrouping, ReportRow } from '../report-table';
import { CustomFilterPage } from './custom-filter.page';
import { accountQuery, filterOf, IncomeReportState } from './income-choice';

/** The income and the expenses of the school, by category. */
@Component({
  selector: 'page-income-report',
  imports: [
    CustomDateFormatPipe,
    CustomTableComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonToolbar,
    PageHeader,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="'analytics_and_reports.reports.income_report' | translator">
      <ion-button slot="end" [attr.aria-label]="'filter.title' | translator" (click)="openFilter()">
        <ion-icon slot="icon-only" [icon]="funnelOutline" />
      </ion-button>
      <ion-toolbar>
        <div class="bar-line">
          <p>
            {{ 'analytics_and_reports.reports.transaction_report' | translator }}:
            <b>{{ account() }}</b>
            <br />
            {{ 'analytics_and_reports.reports.date_range' | translator }}:
            @if (filter().range; as range) {
              <b
                >{{ range.start_date | customDateFormat: 'DD/MM/YY' }}
                {{ 'analytics_and_reports.reports.to' | translator }}
                {{ range.end_date | customDateFormat: 'DD/MM/YY' }}</b
              >
            } @else {
              <b>{{ 'income.fy' | translator }}</b>
            }
          </p>
        </div>
      </ion-toolbar>
    </page-header>
    <ion-content>
      <custom-table-component [report]="report" [tableHeaders]="headers()" [tableData]="rows()" />
    </ion-content>
  `,
})
export class IncomeReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly modals = inject(Modals);
  private readonly texts = inject(Texts);
  private readonly currency = inject(SchoolService).getSchool('currency') ?? '₹';
  private readonly state = pageState<IncomeReportState>(
    'selectedAccount',
    'filters',
    'feeAccounts',
  );
  readonly funnelOutline = funnelOutline;

  readonly filter = signal(filterOf(this.state));
  readonly account = computed(
    () => this.state.feeAccounts.find(({ id }) => id === this.filter().accountId)?.name,
  );
  readonly report = load({
    params: this.filter,
    stream: ({ days, accountId }) =>
      this.adminReports
        .incomeExpenseReports({ ...days, ...accountQuery(accountId) })
        .pipe(map(assertSuccessFlag)),
    ...serverMessages,
  });

  readonly headers = computed(() => [
    'analytics_and_reports.reports.s_no',
    'analytics_and_reports.reports.finance_categories',
    this.texts.get('analytics_and_reports.reports.amount_in', { currency: this.currency }),
  ]);
  readonly rows = computed((): (ReportRow | ReportGrouping)[] => {
    const { data, statistics } = this.report.value() ?? {};
    const [income, expense] = [data?.income_list ?? [], data?.expense_list ?? []];
    if (!income.length && !expense.length) return [];
    const { total_income, total_expense } = statistics ?? {};
    const group = (name: string, amount?: string | number): ReportGrouping => ({
      grouping: { title: this.texts.get(`analytics_and_reports.reports.${name}`), amount },
    });
    return [
      group('income', total_income),
      ...income.map(categoryRow),
      group('expense', total_expense),
      ...expense.map(categoryRow),
      group('grand_total', difference(total_income, total_expense)),
    ];
  });

  async openFilter(): Promise<void> {
    const filter = await this.modals.ask(CustomFilterPage, {
      accounts: this.state.feeAccounts,
      current: this.filter(),
      defaults: filterOf(this.state),
    });
    if (filter) this.filter.set(filter);
  }
}

const categoryRow = ({ category_name, amount }: FinanceCategory, index: number): ReportRow => ({
  dataSet: [
    [{ data: index + 1, classKey: 'sNo' }],
    [{ data: category_name, classKey: 'category' }],
    [{ data: amount, classKey: 'amount' }],
  ],
});

const IncomeReportPageModule: Routes = [{ path: '', component: IncomeReportPage }];

export default IncomeReportPageModule;
