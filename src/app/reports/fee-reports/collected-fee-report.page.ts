import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { AdminReportsProvider } from '../admin-reports.provider';
import { moneyWriter } from '../amounts';
import { RangeField } from '../range-field';
import { DateRange } from '../ranges';
import { CustomTableComponent, ReportRow } from '../report-table';
import { RangeReport } from './range-report';

/** The students who have paid fees in a range of days. */
@Component({
  selector: 'page-collected-fee-report',
  imports: [CustomTableComponent, IonContent, IonToolbar, PageHeader, RangeField, TranslatorPipe],
  template: `
    <page-header [heading]="'analytics_and_reports.reports.fee_collection_report' | translator">
      <ion-toolbar>
        <div class="bar-line">
          <p>
            <b
              ><bdi>{{ money(report.pages.value()?.fee_collected) }}</bdi></b
            >
            <i> {{ 'analytics_and_reports.reports.collected' | translator }}</i>
          </p>
          <range-field [(range)]="report.range" />
        </div>
      </ion-toolbar>
    </page-header>
    <ion-content>
      <custom-table-component
        empty="analytics_and_reports.reports.empty_state"
        [report]="report.pages"
        [tableHeaders]="headers"
        [tableData]="rows()"
        [opens]="true"
        (rowClick)="openStudent($event)"
      />
    </ion-content>
  `,
})
export class CollectedFeeReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly navigation = inject(NavController);
  readonly money = moneyWriter();

  readonly report = new RangeReport(
    pageState<{ dateRange: DateRange }>('dateRange').dateRange,
    (page, range) => this.adminReports.getFeeCollectionReports(page, range),
  );
  readonly headers = [
    'analytics_and_reports.reports.adm_no',
    'analytics_and_reports.reports.student_name',
    'analytics_and_reports.reports.batch',
  ];
  readonly rows = computed(() =>
    (this.report.pages.value()?.data ?? []).map(
      // Students who have left the school may have no record.
      ({ student }): ReportRow => ({
        id: student?.id,
        dataSet: [
          [{ data: student?.admission_no, classKey: 'admNo' }],
          [{ data: student ? student.full_name : '–', classKey: 'name' }],
          [{ data: student?.batch_name, classKey: 'batch' }],
        ],
      }),
    ),
  );

  openStudent({ id }: ReportRow): void {
    const state = { id, dateRange: this.report.range() };
    void this.navigation.navigateForward('/student-wise-report', { state });
  }
}

const CollectedFeeReportPageModule: Routes = [{ path: '', component: CollectedFeeReportPage }];

export default CollectedFeeReportPageModule;
