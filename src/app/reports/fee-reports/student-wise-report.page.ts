import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { ValueRow, ValueRows } from '../../core/ui/value-rows';
import { AdminReportsProvider } from '../admin-reports.provider';
import { withCents } from '../amounts';
import { RangeField } from '../range-field';
import { dayFirst, DateRange } from '../ranges';
import { CustomTableComponent, ReportRow } from '../report-table';
import { RangeReport } from './range-report';

/** The payments of a student in a range of days. */
@Component({
  selector: 'page-student-wise-report',
  imports: [
    CustomTableComponent,
    IonCard,
    IonContent,
    IonToolbar,
    PageHeader,
    RangeField,
    TranslatorPipe,
    ValueRows,
  ],
  template: `
    <page-header [heading]="'analytics_and_reports.reports.student_wise_report' | translator">
      <ion-toolbar>
        <div class="bar-line">
          <p></p>
          <range-field [(range)]="report.range" />
        </div>
      </ion-toolbar>
    </page-header>
    <ion-content>
      @if (report.pages.value()) {
        <ion-card>
          <value-rows [rows]="student()" />
        </ion-card>
        <h2>{{ 'analytics_and_reports.reports.fee_breakup' | translator }}</h2>
      }
      <custom-table-component
        empty="analytics_and_reports.reports.empty_state"
        [report]="report.pages"
        [tableHeaders]="headers"
        [tableData]="rows()"
      />
    </ion-content>
  `,
  styles: `
    ion-card {
      padding: var(--space-s) var(--space-m);
      --after-label: ':';
    }
    h2 {
      margin: 0 var(--space-m);
      font-size: var(--text-m);
    }
  `,
})
export class StudentWiseReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly state = pageState<{ id: Id; dateRange: DateRange }>('id', 'dateRange');

  readonly report = new RangeReport(this.state.dateRange, (page, range) =>
    this.adminReports.getFeeCollectionReportStudentwise(page, range, this.state.id),
  );
  readonly student = computed((): ValueRow[] => {
    const { admission_no, full_name, batch_name } = this.report.pages.value()?.student ?? {};
    return [
      ['analytics_and_reports.reports.admission_no', admission_no],
      ['analytics_and_reports.reports.student_name', full_name],
      ['analytics_and_reports.reports.batch_full_name', batch_name],
    ];
  });
  readonly headers = [
    'analytics_and_reports.reports.fee_collection_name',
    'analytics_and_reports.reports.transaction_date',
    'analytics_and_reports.reports.amount',
  ];
  readonly rows = computed(() =>
    (this.report.pages.value()?.data ?? []).map((payment): ReportRow => ({
      dataSet: [
        [{ data: payment.fee_collection_name, classKey: 'fee' }],
        [{ data: dayFirst(payment.transaction_date), classKey: 'date' }],
        [{ data: withCents(payment.amount), classKey: 'amount' }],
      ],
    })),
  );
}

const StudentWiseReportPageModule: Routes = [{ path: '', component: StudentWiseReportPage }];

export default StudentWiseReportPageModule;
