/*
 * Shows a paged list for one of three tabs and keeps one range of days for them all. A tab's
 * requests depend on its own `choice` signal, which holds the range and the filter: a new choice
 * starts a load, and the table rows are computed from the pages of the current tab. The filter
 * dialog returns a choice for the tab it was opened on. The other tabs pick up new days in
 * `loadTab`, which compares their range with the shared one.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { funnelOutline } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { Modals } from '../../core/feedback/modals';
import { assertSuccessFlag } from '../../core/http/reply';
import { loadPages } from '../../core/lists/load-pages';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { AdminReportsProvider, Query } from '../admin-reports.provider';
import { serverMessages } from '../failures';
import { CandidatesReply } from '../models';
import { DateRange, dayFirst } from '../ranges';
import { CustomTableComponent } from '../report-table';
import { COLUMNS, rowOf, Tab, TABS } from './admissions';
import { AdmissionsChoice, AdmissionsFilterPage } from './admissions-filter.page';

/** The enquiries, applications and admissions in a range of days. */
@Component({
  selector: 'page-admission-report',
  imports: [
    CustomTableComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonToolbar,
    PageHeader,
    PageTabs,
    TranslatorPipe,
  ],
  templateUrl: './admission-report.page.html',
  styleUrl: '../counts.css',
})
export class AdmissionReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly modals = inject(Modals);
  private readonly texts = inject(Texts);
  /**
   * Used twice: as the range at the start, and as the days that the filter dialog goes back to
   * when the user clears it.
   */
  private readonly dateRange = pageState<{ data: { dateRange: DateRange } }>('data').data.dateRange;
  readonly funnelOutline = funnelOutline;
  readonly tabs = tabsOf('analytics_and_reports.reports', ...TABS);

  readonly currentTab = signal<Tab>('enquiries');
  /** All tabs share this range. */
  readonly range = signal(this.dateRange);
  /**
   * For admissions, `fetch_type` stands after the spread, so no key of the filter can replace it.
   */
  private readonly lists = {
    enquiries: this.listFrom((query) => this.adminReports.enquiries(query)),
    applicants: this.listFrom((query) => this.adminReports.applicants(query)),
    admissions: this.listFrom((query) =>
      this.adminReports.admissions({ ...query, fetch_type: 'admission_report' }),
    ),
  };
  readonly report = computed(() => this.lists[this.currentTab()].pages);
  readonly days = computed(() => {
    const { start_date, end_date } = this.range();
    const to = this.texts.get('analytics_and_reports.reports.to');
    return `${dayFirst(start_date)} ${to} ${dayFirst(end_date)}`;
  });

  readonly headers = computed(() => COLUMNS[this.currentTab()]);
  /**
   * Without a loaded value the table gets no rows. The index runs through all entries in `data`,
   * and `rowOf` turns index 0 into number 1 for enquiries and applicants.
   */
  readonly rows = computed(() => {
    const newStatus = this.texts.get('analytics_and_reports.reports.new');
    return (this.report().value()?.data ?? []).map((candidate, index) =>
      rowOf(this.currentTab(), candidate, index, newStatus),
    );
  });

  constructor() {
    this.loadTab('enquiries');
  }

  /** Reloads the current page of a tab. If the days have changed, the tab starts at its first page. */
  loadTab(tab: Tab): void {
    const { choice, pages } = this.lists[tab];
    const range = this.range();
    // Compares the range objects, not the days in them. When the constructor calls this, `choice`
    // is still undefined, so the else branch sets it with an empty filter. Later changes of the
    // days keep the filter of the tab.
    if (choice()?.range === range) pages.reload();
    else choice.update((previous) => ({ filter: previous?.filter ?? {}, range }));
  }

  async openFilter(): Promise<void> {
    // Read before the dialog opens, so the result goes to this tab even if `currentTab` changes in
    // the meantime.
    const { choice } = this.lists[this.currentTab()];
    const chosen = await this.modals.ask(AdmissionsFilterPage, {
      type: this.currentTab(),
      current: choice(),
      defaultRange: this.dateRange,
    });
    if (!chosen) return;
    // A new object, even for the same days, lets all tabs start at their first page.
    const range = { ...chosen.range };
    // Both signals must get the same object: `loadTab` then sees this tab as up to date, while the
    // other tabs still hold the older object.
    this.range.set(range);
    choice.set({ filter: chosen.filter, range });
  }

  /** Each tab has its own filter and page number. It loads when the user first opens it. */
  private listFrom(request: (query: Query) => Observable<CandidatesReply>) {
    const choice = signal<AdmissionsChoice | undefined>(undefined);
    const pages = loadPages({
      params: choice,
      // The filter keys become request parameters under their own names, such as `course_id`. They
      // come last, so they would win over a parameter with the same name.
      stream: ({ range, filter }, page) =>
        request({
          start_date: dayFirst(range.start_date),
          end_date: dayFirst(range.end_date),
          page,
          ...filter,
        }).pipe(map(assertSuccessFlag)),
      ...serverMessages,
    });
    return { choice, pages };
  }
}

const AdmissionReportPageModule: Routes = [{ path: '', component: AdmissionReportPage }];

export default AdmissionReportPageModule;
