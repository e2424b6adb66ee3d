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
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { PageTabs } from '../../core/ui/page-tabs';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { byDay, GATE_KINDS, GateKind, gateKinds, GateRecord, nameOn } from '../gate';
import { StatusText } from '../status-text';
import { FilterModalPage } from './filter-modal.page';
import { GateList } from './gate-list';

/** Who came and went: entries, passes and visits, the newest first. */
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

  private readonly state = pageState<{ currentTab?: GateKind }>();
  private readonly lists = gateKinds.map((kind) => new GateList(kind));
  readonly tabs = computed(() => this.lists.filter((list) => list.isOffered()));
  readonly names = computed(() =>
    this.tabs().map(({ kind }) => ({ tab: kind, name: GATE_KINDS[kind].name })),
  );
  readonly showsReports = computed(() => this.lists.some((list) => list.showsReports()));

  /** The first tab that the user may read, as soon as it is certain; from then on, his own choice. */
  readonly currentTab = linkedSignal<GateKind | undefined, GateKind | undefined>({
    source: () => {
      const first = this.lists.find((list) => !list.actions() || list.isOffered());
      return first?.actions() && first.kind;
    },
    computation: (first, previous) => previous?.value ?? this.state.currentTab ?? first,
  });
  readonly shown = computed(() => this.lists.find(({ kind }) => kind === this.currentTab()));
  /** The tabs come together, or they would move below the finger. */
  readonly isLoading = computed(() => this.lists.some((list) => !list.actions()));
  readonly days = computed(() => byDay(this.shown()?.records.rows() ?? []));

  readonly kinds = GATE_KINDS;
  readonly nameOn = nameOn;
  readonly icons = { add, chevronForward, close };

  ionViewWillEnter(): void {
    for (const { records } of this.lists) void records.refreshAll();
  }

  showTab(kind: GateKind): void {
    this.currentTab.set(kind);
    void this.fab()?.close();
  }

  typeOf({ kind }: GateList, record: GateRecord): (string | undefined)[] {
    const type = kind === 'userVisit' ? record.visitorType : record.userType;
    const name = type && this.texts.get(`gate_management.${type.toLowerCase()}`, null, type);
    if (kind === 'userEntry') return [name];
    if (!nameOn(kind, record)) return [];
    return kind === 'gatePass' ? [name, record.batchOrDepartment] : [name];
  }

  async chooseDays(list: GateList): Promise<void> {
    const days = await this.modals.ask(FilterModalPage, { days: list.days() });
    if (days) list.showDays(days);
  }

  create(kind: GateKind, type: string): void {
    void this.navigation.navigateForward(GATE_KINDS[kind].form, { state: { type } });
  }

  openUserDetails({ kind }: GateList, { id }: GateRecord): void {
    void this.navigation.navigateForward('/user-details', { state: { id, type: kind } });
  }

  openReports(): void {
    void this.navigation.navigateForward('/gatemanagement-reports');
  }
}

const GateManagementPageModule: Routes = [{ path: '', component: GateManagementPage }];

export default GateManagementPageModule;
