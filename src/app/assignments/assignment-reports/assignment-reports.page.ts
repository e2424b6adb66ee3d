import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { SyncStore } from '../../core/store/sync-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { FilterButton, FilterConfig } from '../filters/filter-button';
import { AssignmentFilters } from '../records';
import { AssignmentReportsGraphviewComponent } from './assignment-reports-graphview';
import { AssignmentReportsOverviewComponent } from './assignment-reports-overview';
import { queryOf, Tab, TABS } from './statistics';

/** The statistics of the assignments, with a tab for the totals and a tab for the graph. */
@Component({
  selector: 'page-assignment-reports',
  imports: [
    AssignmentReportsGraphviewComponent,
    AssignmentReportsOverviewComponent,
    FilterButton,
    IonContent,
    IonToolbar,
    PageHeader,
    PageTabs,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="'assignment_reports.assignment_report' | translator">
      <filter-button
        slot="end"
        [config]="filterConfig()"
        [filters]="filters()[tab()]"
        (choose)="filterData($event)"
      />
      <ion-toolbar>
        <page-tabs [tabs]="tabs" [(tab)]="tab" />
      </ion-toolbar>
    </page-header>
    <ion-content class="ion-padding">
      @if (tab() === 'overview') {
        <assignment-reports-overview [filterOptions]="filterOptions()" />
      } @else {
        <assignment-reports-graphview [filterOptions]="filterOptions()" />
      }
    </ion-content>
  `,
})
export class AssignmentReportsPage {
  readonly tabs = tabsOf('assignment_reports', ...TABS);
  readonly tab = signal<Tab>('overview');
  /** Each tab has its own filters. */
  readonly filters = signal<Partial<Record<Tab, AssignmentFilters>>>({});
  readonly filterOptions = computed(() => {
    const filters = this.filters()[this.tab()];
    return filters && queryOf(this.tab(), filters);
  });
  readonly filterConfig = computed((): FilterConfig => ({
    key: `report_${this.tab()}${this.tab()}`,
    sections:
      this.tab() === 'overview'
        ? ['submission_type']
        : ['batch_subject', 'submission_type', 'department_employee', 'date_range'],
  }));

  constructor() {
    const store = inject(SyncStore);
    inject(DestroyRef).onDestroy(() => store.removeFilterData('assignments_report_'));
  }

  filterData(filters?: AssignmentFilters): void {
    this.filters.update((all) => ({ ...all, [this.tab()]: filters }));
  }
}

const AssignmentReportsPageModule: Routes = [{ path: '', component: AssignmentReportsPage }];

export default AssignmentReportsPageModule;
