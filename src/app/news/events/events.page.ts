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
import { IonModal } from '@ionic/angular/ion-modal';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { calendarOutline, clipboardOutline, logoUsd } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { dayjs } from '../../core/dates/dates';
import { dueText } from '../../core/dates/due-text';
import { onNewDay } from '../../core/dates/new-day';
import { statusOf } from '../../core/http/reply';
import { Failures } from '../../core/loading/failures.service';
import { ListEnd } from '../../core/loading/list-end';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { PageTabs, tabsOf } from '../../core/ui/page-tabs';
import { RefreshButton } from '../../core/ui/refresh-button';
import { SessionGuard } from '../../core/user/session-guard';
import { EventModalPage } from '../event-modal/event-modal.page';
import { CalendarEventData, calendarRows, EventTab, EventType, timeText } from './calendar';
import { EventList } from './event-list';

addIcons({ calendarOutline, clipboardOutline, logoUsd });

const TABS: EventTab[] = ['all', 'fees', 'exams', 'holidays'];

/** The icon and the label on the cards of each type. */
const KINDS: Partial<Record<EventType, { icon: string; label: string }>> = {
  exams: { icon: 'clipboard-outline', label: 'events.exam' },
  other: { icon: 'calendar-outline', label: 'events.events' },
  fees: { icon: 'logo-usd', label: 'events.fees' },
};

@Component({
  selector: 'page-events',
  imports: [
    CustomDateFormatPipe,
    EventModalPage,
    IonCard,
    IonContent,
    IonIcon,
    IonModal,
    IonRefresher,
    IonRefresherContent,
    IonToolbar,
    ListEnd,
    PageHeader,
    PageTabs,
    RefreshButton,
    TranslatorPipe,
  ],
  templateUrl: './events.page.html',
  styleUrl: './events.page.css',
})
export class EventsPage {
  private readonly session = inject(SessionGuard);
  private readonly failures = inject(Failures);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly content = viewChild(IonContent);

  /** True if the tab bar or the side menu has opened the page. Otherwise, it has a back button. */
  readonly direct = (inject(Location).getState() as { route?: boolean }).route !== true;

  readonly tabs = tabsOf('events', ...TABS);
  readonly lists = TABS.map((tab) => new EventList(tab));
  readonly all = this.lists[0];
  readonly type = signal<EventTab>('all');
  /** If the school has no events at all, each tab shows the list of "All", which says so. */
  readonly shown = computed(() =>
    this.all.empty() ? this.all : this.lists.find(({ tab }) => tab === this.type())!,
  );
  readonly rows = computed(() => calendarRows(this.shown().rows(), this.type()));
  readonly opened = signal<CalendarEventData | undefined>(undefined);

  readonly kinds = KINDS;
  readonly emptyIcon = calendarOutline;
  readonly timeText = timeText;

  constructor() {
    void this.loadPage();
    onNewDay(() => void this.loadPage());
  }

  /** Scrolls to the next events when a tab opens, even if it also has earlier ones. */
  showNext(): void {
    const shown = this.shown();
    if (shown.failed()) void shown.loadMore();
    this.changes.detectChanges();
    const rows = this.element.querySelectorAll('.row');
    (rows[shown.firstRow()] ?? [...rows].at(-1))?.scrollIntoView();
  }

  async loadPage(): Promise<void> {
    this.type.set('all');
    void this.content()?.scrollToTop();
    if (!this.session.open()) return;
    const failures = await Promise.all(this.lists.map((list) => list.load()));
    // A single forbidden list says so itself. If all lists are forbidden, the user must leave the page.
    if (failures.every((error) => statusOf(error) === 403)) this.failures.show(failures[0]);
  }

  async doInfinitePrev(refresher: HTMLIonRefresherElement): Promise<void> {
    const shown = this.shown();
    const first = this.element.querySelector('.row');
    // The earlier events of the other tabs load, but don't show yet. So these tabs still open with the next events.
    for (const list of this.lists) if (list !== shown) void list.preload('past');
    await shown.loadMore('past');
    // The cards get their height one frame after they are rendered.
    this.changes.detectChanges();
    await new Promise(requestAnimationFrame);
    // Keeps the former first row visible, below the latest of the new rows.
    const row = first ?? this.element.querySelector('.row:last-of-type');
    row?.scrollIntoView({ block: 'center' });
    await refresher.complete();
  }

  dueText(dueDate?: string) {
    return dueText(dueDate, dayjs());
  }
}

const EventsPageModule: Routes = [{ path: '', component: EventsPage }];

export default EventsPageModule;
