import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AdminReportsProvider } from '../admin-reports.provider';
import { CHART_COLOURS } from '../charts';
import { DateRange } from '../ranges';
import { CardStyle, ChartCard } from './chart-card';
import { RangeFigures } from './range-figures';

/** The number of enquiries, applications and admissions by day. */
@Component({
  selector: 'admissions-overview',
  imports: [ChartCard, TranslatorPipe],
  template: `
    <chart-card [source]="source" [look]="look" (openReports)="goToReports($event!)">
      @let totals = source.figures.value()?.totals;
      <dl>
        <div>
          <dd>{{ totals?.enquiries_total ?? '–' }}</dd>
          <dt>{{ 'admissions.enquiries' | translator }}</dt>
        </div>
        <div>
          <dd>{{ totals?.applicants_total ?? '–' }}</dd>
          <dt>{{ 'admissions.applicants' | translator }}</dt>
        </div>
        <div>
          <dd>{{ totals?.admissions_total ?? '–' }}</dd>
          <dt>{{ 'admissions.admissions' | translator }}</dt>
        </div>
      </dl>
    </chart-card>
  `,
  styleUrl: './totals.css',
})
export class AdmissionsOverviewComponent {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly navigation = inject(NavController);

  readonly source = new RangeFigures({
    stream: (query) => this.adminReports.admissionsGraphData(query),
    read: ({ data, current_academic_year }) => ({
      totals: data?.statistics,
      graph: data?.graph_data,
      year: current_academic_year,
    }),
  });
  readonly look: CardStyle = {
    chips: [
      'admissions.filter_days',
      'admissions.filter_days',
      'admissions.filter_months',
      'admissions.ay',
      'admissions.custom',
    ],
    reports: 'admissions.reports',
    empty: 'income.no_data',
    datePattern: 'D MMM YY',
    type: 'line',
    colours: CHART_COLOURS.admission,
    rotation: 45,
  };

  goToReports(dateRange: DateRange): void {
    const data = { filters: this.source.query(), dateRange };
    void this.navigation.navigateForward('/admission-report', { state: { data } });
  }
}
