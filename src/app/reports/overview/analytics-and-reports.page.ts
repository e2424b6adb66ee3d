import { Component, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { AdmissionsOverviewComponent } from './admissions-overview';
import { AttendanceOverviewComponent } from './attendance-overview';
import { CollectedFeeOverviewComponent } from './collected-fee-overview';
import { IncomeOverviewComponent } from './income-overview';

/** The statistics of the school, in tabs. A tab starts with its default choices each time it opens. */
@Component({
  selector: 'page-analytics-and-reports',
  imports: [
    AdmissionsOverviewComponent,
    AttendanceOverviewComponent,
    CollectedFeeOverviewComponent,
    IncomeOverviewComponent,
    IonContent,
    IonToolbar,
    PageHeader,
    PageTabs,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="'analytics_and_reports.title' | translator">
      <ion-toolbar>
        <page-tabs scrollable [tabs]="tabs" [(tab)]="currentTab" />
      </ion-toolbar>
    </page-header>
    <ion-content>
      @switch (currentTab()) {
        @case ('attendance') {
          <attendance-overview />
        }
        @case ('fee') {
          <collected-fee-overview />
        }
        @case ('income') {
          <income-overview />
        }
        @case ('admissions') {
          <admissions-overview />
        }
      }
    </ion-content>
  `,
  styles: `
    /* Bars would be visible between the legend and the phone's navigation bar. So the page ends above the bar. */
    ion-content:has(chart-card) {
      --padding-bottom: 0px;
      border-block-end: var(--ion-safe-area-bottom) solid var(--page);
    }
  `,
})
export class AnalyticsAndReportsPage {
  readonly tabs = tabsOf(
    'analytics_and_reports.segments',
    'attendance',
    'fee',
    'income',
    'admissions',
  );
  readonly currentTab = signal(this.tabs[0].tab);
}

const AnalyticsAndReportsPageModule: Routes = [{ path: '', component: AnalyticsAndReportsPage }];

export default AnalyticsAndReportsPageModule;
