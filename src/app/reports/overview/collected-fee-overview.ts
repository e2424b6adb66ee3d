import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AdminReportsProvider } from '../admin-reports.provider';
import { moneyWriter, withCents } from '../amounts';
import { CHART_COLOURS } from '../charts';
import { DateRange } from '../ranges';
import { CardStyle, ChartCard } from './chart-card';
import { RangeFigures } from './range-figures';

/** The collected fees, by day and payment method. */
@Component({
  selector: 'collected-fee-overview',
  imports: [ChartCard, TranslatorPipe],
  template: `
    <h2>{{ 'analytics_and_reports.collected_fee.title' | translator }}</h2>
    <chart-card
      [source]="source"
      [look]="look"
      [prefix]="'analytics_and_reports.collected_fee.all_modes' | translator"
      (openReports)="goToReports($event!)"
    >
      <dl>
        <div>
          <dd>
            <bdi>{{ money(source.figures.value()?.totals) }}</bdi>
          </dd>
          <dt>{{ 'analytics_and_reports.collected_fee.collected' | translator }}</dt>
        </div>
      </dl>
    </chart-card>
  `,
  styleUrl: './totals.css',
})
export class CollectedFeeOverviewComponent {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly navigation = inject(NavController);
  readonly money = moneyWriter();

  readonly source = new RangeFigures({
    stream: (query) => this.adminReports.getFeeCollectionGraphData(query),
    read: ({ data, current_financial_year }) => {
      const total = data?.statistics?.total_collected;
      return {
        totals: total == null ? undefined : withCents(total),
        graph: data?.graph_data,
        year: current_financial_year,
      };
    },
    remembersRange: true,
  });
  readonly look: CardStyle = {
    chips: [
      'analytics_and_reports.collected_fee.filter_days',
      'analytics_and_reports.collected_fee.filter_days',
      'analytics_and_reports.collected_fee.filter_months',
      'analytics_and_reports.collected_fee.fy',
      'analytics_and_reports.collected_fee.filter_custom',
    ],
    reports: 'analytics_and_reports.collected_fee.reports',
    empty: 'analytics_and_reports.reports.empty_state',
    datePattern: 'DD MMM YY',
    type: 'bar',
    colours: CHART_COLOURS.fees,
  };

  goToReports(dateRange: DateRange): void {
    void this.navigation.navigateForward('/collected-fee-report', { state: { dateRange } });
  }
}
