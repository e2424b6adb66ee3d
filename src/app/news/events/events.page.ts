import { Location } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { IonModal } from '@ionic/angular/ion-modal';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { calendarOutline, clipboardOutline, logoUsd } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { dayjs } from '../../core/dates/dates';
import { onNewDay } from '../../core/dates/new-day';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { LoadFailed } from '../../core/ui/load-failed';
import { PageHeader } from '../../core/ui/page-header';
import { RefreshButton } from '../../core/ui/refresh-button';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { SessionGuard } from '../../core/user/session-guard';
import { EventModalPage } from '../event-modal/event-modal.page';
import {
  CalendarEventData,
  calendarRows,
  dueText,
  EventTab,
  EventType,
  timeText,
} from './calendar';
import { EventList } from './event-list';

addIcons({ calendarOutline, clipboardOutline, logoUsd });

const TABS: EventTab[] = ['all', 'fees', 'exams', 'holidays'];

/** How the cards of each kind are marked. */
const KINDS: Partial<Record<EventType, { icon: string; label: string }>> = {
  exams: { icon: 'clipboard-outline', label: 'events.exam' },
  other: { icon: 'calendar-outline', label: 'events.events' },
  fees: { icon: 'logo-usd', label: 'events.fees' },
};

@Component({
  selector: 'page-events',
  imports: [
    CustomDateFormatPipe,
    EmptyState,
    EventModalPage,
    IonCard,
    IonContent,
    IonIcon,
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    IonModal,
    IonRefresher,
    IonRefresherContent,
    IonSegment,
    IonSegmentButton,
    IonToolbar,
    LoadFailed,
    PageHeader,
    RefreshButton,
    RowSkeletons,
    TranslatorPipe,
  ],
  templateUrl: './events.page.html',
  styleUrl: './events.page.css',
})
export class EventsPage {
  private readonly session = inject(SessionGuard);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly content = viewChild(IonContent);

  /** The tab and the side menu open the page directly; other pages want to be returned to. */
  readonly direct = (inject(Location).getState() as { route?: boolean }).route !== true;

  readonly lists = TABS.map((tab) => new EventList(tab));
  readonly all = this.lists[0];
  readonly type = signal<EventTab>('all');
  /** Where the list of all events has nothing to show, no tab has: it speaks for them. */
  readonly shown = computed(() =>
    this.all.events()?.length ? this.lists.find(({ tab }) => tab === this.type())! : this.all,
  );
  readonly rows = computed(() => calendarRows(this.shown().events() ?? [], this.type()));
  readonly disableInfiniteScroll = signal(true);
  readonly opened = signal<CalendarEventData | undefined>(undefined);

  readonly kinds = KINDS;
  readonly emptyIcon = calendarOutline;
  readonly timeText = timeText;

  constructor() {
    this.loadPage();
    onNewDay(() => this.loadPage());
  }

  showTab(tab: EventTab): void {
    this.type.set(tab);
    void this.content()?.scrollToTop();
  }

  loadPage(): void {
    this.showTab('all');
    if (!this.session.open()) return;
    for (const list of this.lists) void this.load(list);
  }

  /** What one bad moment has kept away comes back together. */
  retry(): void {
    for (const list of this.lists) if (list.failed()) void this.load(list);
  }

  private async load(list: EventList): Promise<void> {
    await list.load();
    if (list.events()?.length) this.disableInfiniteScroll.set(false);
  }

  async doInfinitePrev(refresher: HTMLIonRefresherElement): Promise<void> {
    const shown = this.shown();
    const first = this.element.querySelector('.row');
    for (const list of this.lists) if (list !== shown) void list.loadMore('past');
    await this.findEvents(shown, 'past');
    // The cards have their height a frame after they are drawn.
    this.changes.detectChanges();
    await new Promise(requestAnimationFrame);
    // What stood on top stays in sight, below the newest of the earlier days.
    const row = first ?? this.element.querySelector('.row:last-of-type');
    row?.scrollIntoView({ block: 'center' });
    await refresher.complete();
  }

  async doInfinite(scroll: HTMLIonInfiniteScrollElement): Promise<void> {
    await this.findEvents(this.shown(), 'future');
    await scroll.complete();
  }

  /** A summer may be longer than a window, and a list that has not grown seems to have ended. */
  private async findEvents(list: EventList, side: 'past' | 'future'): Promise<void> {
    for (let windows = 0; windows < 4; windows++) if (await list.loadMore(side)) break;
  }

  dueText(dueDate: string) {
    return dueText(dueDate, dayjs());
  }
}

export const EventsPageModule: Routes = [{ path: '', component: EventsPage }];
