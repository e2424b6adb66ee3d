/*
 * Creates one `GateList` for each kind of record and loads them all, because the tabs and the link
 * to the reports depend on the rights in every reply. The computed signals turn these lists into
 * the readable tabs, the current list and its records by day. A tap changes the current tab, sets
 * a filter on one list, or opens another page with the needed values in the navigation state.
 */
import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonChip } from '@ionic/angular/ion-chip';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonFabList } from '@ionic/angular/ion-fab-list';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { add, chevronForward, close } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { Modals } from '../../core/feedback/modals';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { ListEnd } from '../../core/loading/list-end';
import { onReentry, pageVisibility } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { onReturn } from '../../core/platform/outside';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { PageTabs } from '../../core/ui/page-tabs';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import {
  GATE_KINDS,
  GateKind,
  gateKinds,
  GateRecord,
  groupByDay,
  personNameOf,
  typeText,
} from '../gate';
import { StatusText } from '../status-text';
import { FilterModalPage } from './filter-modal.page';
import { GateList } from './gate-list';

/** The entries, passes and visits at the gate, with a tab for each kind. */
@Component({
  selector: 'page-gate-management',
  imports: [
    CustomDateFormatPipe,
    EmptyState,
    IonButton,
    IonChip,
    IonContent,
    IonFab,
    IonFabButton,
    IonFabList,
    IonIcon,
    IonToolbar,
    JoinedPipe,
    ListEnd,
    PageHeader,
    PageTabs,
    RenewalFailed,
    RowSkeletons,
    StatusText,
    TranslatorPipe,
  ],
  templateUrl: './gate-management.page.html',
  styleUrls: ['./gate-management.page.css', '../../core/ui/round-button.css'],
})
export class GateManagementPage {
  private readonly navigation = inject(NavController);
  private readonly modals = inject(Modals);
  private readonly texts = inject(Texts);
  private readonly content = viewChild.required(IonContent);
  private readonly fab = viewChild(IonFab);

  /**
   * `Leaving.goToRecords` navigates here with `currentTab` in the state, so that the user sees the
   * kind of record they come from.
   */
  private readonly state = pageState<{ currentTab?: GateKind }>();
  /**
   * `GateList` calls `inject()`, so the lists must be created in a field or the constructor. Their
   * order is the order of the tabs.
   */
  private readonly lists = gateKinds.map((kind) => new GateList(kind));
  /**
   * A list without a reply is not readable yet. If its first request fails, it counts as readable.
   */
  readonly readableLists = computed(() => this.lists.filter((list) => list.isReadable()));
  readonly tabs = computed(() =>
    this.readableLists().map(({ kind }) => ({ tab: kind, name: GATE_KINDS[kind].name })),
  );
  readonly showsReports = computed(() => this.lists.some((list) => list.showsReports()));

  /**
   * Starts with the tab from the page state, or with the first one that the user may read. After that,
   * only the user changes it.
   */
  readonly currentTab = linkedSignal<GateKind | undefined, GateKind | undefined>({
    // Stops at the first list that is readable or still loading, and gives undefined for a loading
    // one. If entries are denied, passes are loading and visits are readable, it waits for the
    // passes instead of choosing the visits.
    source: () => {
      const first = this.lists.find((list) => !list.actions() || list.isReadable());
      return first?.actions() && first.kind;
    },
    // A tab that is already set wins, so later replies and refreshes don't move the user to
    // another tab.
    computation: (first, previous) => previous?.value ?? this.state.currentTab ?? first,
  });
  readonly currentList = computed(() => this.lists.find(({ kind }) => kind === this.currentTab()));
  /** The tabs appear together, when all lists are ready. Otherwise a new tab could move the others during a tap. */
  readonly isLoading = computed(() => this.lists.some((list) => !list.actions()));
  /**
   * Groups all loaded rows again after each change, so a day that continues on the next page keeps
   * a single heading.
   */
  readonly days = computed(() => groupByDay(this.currentList()?.records.rows() ?? []));

  readonly kinds = GATE_KINDS;
  readonly personNameOf = personNameOf;
  readonly icons = { add, chevronForward, close };

  constructor() {
    // Refreshes the hidden lists too: their rights decide which tabs exist.
    const load = () => this.lists.forEach(({ records }) => void records.refreshAll());
    load();
    onReentry(load);
    // While the phone was locked, somebody may have approved a visit.
    const isVisible = pageVisibility();
    // Skipped while the page is not visible.
    onReturn(() => isVisible() && load());
  }

  showTab(kind: GateKind): void {
    this.currentTab.set(kind);
    void this.fab()?.close();
  }

  /**
   * The parts of the line about a person. An entry has only the type, a pass also the batch or
   * department. Passes and visits without a name to show give an empty array, but an entry keeps
   * its type. A part is undefined if the record lacks it.
   */
  typeOf({ kind }: GateList, record: GateRecord): (string | undefined)[] {
    const name = typeText(this.texts, kind === 'userVisit' ? record.visitorType : record.userType);
    if (kind === 'userEntry') return [name];
    if (!personNameOf(kind, record)) return [];
    return kind === 'gatePass' ? [name, record.batchOrDepartment] : [name];
  }

  /**
   * Cancel gives undefined and leaves the filter as it is. Apply needs both days, so this dialog
   * can't clear a filter: that takes `showDays('')`.
   */
  async chooseDays(list: GateList): Promise<void> {
    const days = await this.modals.ask(FilterModalPage, { days: list.days() });
    if (days) list.showDays(days);
  }

  create(kind: GateKind, type: string): void {
    void this.navigation.navigateForward(GATE_KINDS[kind].formRoute, { state: { type } });
  }

  /**
   * Here `type` is the kind of record, while `create` sends the type of person under the same
   * name.
   */
  openUserDetails({ kind }: GateList, { id }: GateRecord): void {
    void this.navigation.navigateForward('/user-details', { state: { id, type: kind } });
  }

  openReports(): void {
    void this.navigation.navigateForward('/gatemanagement-reports');
  }
}

const GateManagementPageModule: Routes = [{ path: '', component: GateManagementPage }];

export default GateManagementPageModule;
