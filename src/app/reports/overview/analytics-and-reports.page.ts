import { Component, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { AdmissionsOverviewComponent } from './admissions-overview';
import { AttendanceOverviewComponent } from './attendance-overview';
import { CollectedFeeOverviewComponent } from './collected-fee-overview';
import { IncomeOverviewComponent } from './income-overview';

/** The school's day and money at a glance: a card at a time, which begins anew whenever it is chosen. */
@Component({
  selector: 'page-analytics-and-reports',
  imports: [
    AdmissionsOverviewComponent,
    AttendanceOverviewComponent,
    CollectedFeeOverviewComponent,
    IncomeOverviewComponent,
    IonContent,
    IonSegment,
    IonSegmentButton,
    IonToolbar,
    PageHeader,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="'analytics_and_reports.title' | translator">
      <ion-toolbar>
        <ion-segment
          scrollable
          [value]="currentTab()"
          (ionChange)="currentTab.set($any($event.detail.value))"
        >
          @for (tab of tabs; track tab) {
            <ion-segment-button [value]="tab">
              {{ 'analytics_and_reports.segments.' + tab | translator }}
            </ion-segment-button>
          }
        </ion-segment>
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
    ion-segment-button {
      flex: 1 0 auto;
      --padding-start: 6px;
      --padding-end: 6px;
    }
  `,
})
export class AnalyticsAndReportsPage {
  readonly tabs = ['attendance', 'fee', 'income', 'admissions'] as const;
  readonly currentTab = signal<(typeof this.tabs)[number]>('attendance');
}

const AnalyticsAndReportsPageModule: Routes = [{ path: '', component: AnalyticsAndReportsPage }];

export default AnalyticsAndReportsPageModule;
