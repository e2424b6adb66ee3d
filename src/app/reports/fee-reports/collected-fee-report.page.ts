import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { walletOutline } from 'ionicons/icons';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { AdminReportsProvider } from '../admin-reports.provider';
import { moneyWriter } from '../amounts';
import { ReportFailed } from '../failures';
import { RangeField } from '../range-field';
import { DateRange } from '../ranges';
import { CustomTableComponent, ReportRow } from '../report-table';
import { RangeReport } from './range-report';

/** Who has paid fees in a range of days. */
@Component({
  selector: 'page-collected-fee-report',
  imports: [
    CustomTableComponent,
    EmptyState,
    IonContent,
    IonToolbar,
    PageHeader,
    RangeField,
    ReportFailed,
    RowSkeletons,
    TranslatorPipe,
  ],
  template: `
    @let pages = report.pages;
    <page-header [heading]="'analytics_and_reports.reports.fee_collection_report' | translator">
      <ion-toolbar>
        <div class="bar-line">
          <p>
            <b
              ><bdi>{{ money(pages.value()?.fee_collected) }}</bdi></b
            >
            <i> {{ 'analytics_and_reports.reports.collected' | translator }}</i>
          </p>
          <range-field [(range)]="report.range" />
        </div>
      </ion-toolbar>
    </page-header>
    <ion-content>
      @if (rows().length) {
        <custom-table-component
          [tableHeaders]="headers()"
          [tableData]="rows()"
          [totalPage]="pages.value()?.pagination?.total_pages"
          [currentPage]="pages.page()"
          [opens]="true"
          (pageChange)="pages.turnTo($event.page)"
          (rowClick)="openStudent($event)"
        />
      } @else if (pages.value()) {
        <empty-state
          [message]="'analytics_and_reports.reports.empty_state' | translator"
          [icon]="walletOutline"
        />
      } @else if (pages.error()) {
        <report-failed [error]="pages.error()!" (retry)="pages.reload()" />
      } @else {
        <row-skeletons />
      }
    </ion-content>
  `,
})
export class CollectedFeeReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  readonly money = moneyWriter();
  readonly walletOutline = walletOutline;

  readonly report = new RangeReport(
    pageState<{ dateRange: DateRange }>('dateRange').dateRange,
    (page, range) => this.adminReports.getFeeCollectionReports(page, range),
  );
  readonly headers = computed(() =>
    [
      'analytics_and_reports.reports.adm_no',
      'analytics_and_reports.reports.student_name',
      'analytics_and_reports.reports.batch',
    ].map((key) => this.texts.get(key)),
  );
  readonly rows = computed(() =>
    (this.report.pages.value()?.data ?? []).map(
      // Who has left may have no record any more.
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

  ionViewWillEnter(): void {
    this.report.enter();
  }

  openStudent({ id }: ReportRow): void {
    const state = { id, dateRange: this.report.range() };
    void this.navigation.navigateForward('/student-wise-report', { state });
  }
}

export const CollectedFeeReportPageModule: Routes = [
  { path: '', component: CollectedFeeReportPage },
];
