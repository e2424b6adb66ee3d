import { Component, computed, ElementRef, inject, injectAsync, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, Routes } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { addIcons } from 'ionicons';
import { book, calendar, chatbox, home, people } from 'ionicons/icons';
import { filter, map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CommonService } from '../../core/feedback/common.service';
import type { HandOver } from '../../core/partner/lumora.service';
import { PartnerStatus } from '../../core/partner/partner-status';
import { MultiSchoolService } from '../../core/school/multi-school.service';
import { AppSettings } from '../../core/settings/app-settings';
import { PersistentStore } from '../../core/store/persistent-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { UserService } from '../../core/user/user.service';
import { MessageCount } from './message-count';
import { isFullScreen, tabButtons } from './tab-buttons';

addIcons({ book, calendar, chatbox, home, people });

/** The tab bar and its pages, for signed-in users. */
@Component({
  selector: 'page-tabs',
  imports: [IonBadge, IonIcon, IonTabBar, IonTabs, TranslatorPipe],
  template: `
    <!-- A new account gets new tabs, so that no page shows data of the previous account. -->
    @for (account of accounts(); track account) {
      <ion-tabs #tabs [class.full-screen]="isBarHidden()">
        <div class="bar" [hidden]="isBarHidden()">
          <ion-tab-bar id="myTabBar">
            @for (button of buttons(); track button.label) {
              <!-- The UI kit's tab buttons are slow, and each start of the app needs five. -->
              <button
                class="tab"
                role="tab"
                [attr.aria-selected]="isOpen(button.tab)"
                (click)="tabs.select(button.tab)"
              >
                <ion-icon [name]="button.icon" [src]="button.picture" />
                {{ button.label | translator }}
                @if (button.tab === 'messages' && messageCount()) {
                  <ion-badge color="primary">{{ messageCount() }}</ion-badge>
                }
              </button>
            }
          </ion-tab-bar>
          @if (partner()) {
            <button class="scan" (click)="goToLumoraScan()">
              <ion-icon src="assets/icon/lumora/new-scan.svg" />
              {{ 'tabs.scan' | translator }}
            </button>
          }
        </div>
      </ion-tabs>
    }
  `,
  styleUrl: './tabs.page.css',
})
export class TabsPage {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly user = inject(UserService);
  private readonly router = inject(Router);
  private readonly lumora = injectAsync(() =>
    import('../../core/partner/lumora.service').then((m) => m.LumoraService),
  );
  private readonly common = inject(CommonService);
  private hasLeft = false;

  private readonly account = signal({ role: this.user.getRole() });
  readonly accounts = computed(() => [this.account()]);
  readonly partner = toSignal(inject(PartnerStatus).isLumoraPluginEnabled);
  readonly buttons = computed(() => tabButtons(this.account().role, !!this.partner()));
  readonly messageCount = inject(MessageCount).value;
  private readonly address = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => urlAfterRedirects),
      // A page outside the tabs doesn't change the tab bar.
      filter((address) => address.startsWith('/tabs/')),
    ),
    { initialValue: '' },
  );
  readonly isBarHidden = computed(() => isFullScreen(this.address()));

  constructor() {
    const bus = inject(TopicBus);
    bus
      .on('home_reload')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.account.set({ role: this.user.getRole() }));
    inject(MultiSchoolService).addLoggedInSchool();
    if (AppSettings.MULTI_SCHOOL_MODE) inject(PersistentStore).set('is_first_launch', true);
    bus.publish('login:success');
  }

  // The UI kit doesn't tell the page inside the tabs when a page outside the tabs covers it, or closes again.
  ionViewWillEnter(): void {
    if (this.hasLeft) this.notifyOpenPage('ionViewWillEnter');
  }

  ionViewDidEnter(): void {
    if (this.hasLeft) this.notifyOpenPage('ionViewDidEnter');
    this.hasLeft = false;
  }

  ionViewWillLeave(): void {
    this.notifyOpenPage('ionViewWillLeave');
  }

  ionViewDidLeave(): void {
    this.hasLeft = true;
    this.notifyOpenPage('ionViewDidLeave');
  }

  isOpen(tab: string): boolean {
    return this.address().split(/[/?]/)[2] === tab;
  }

  async goToLumoraScan(): Promise<void> {
    if (this.account().role !== 'employee') return this.openPartner({ Action: 'scananything' });
    const type = await this.common.offer({
      header: 'tabs.scan_anything',
      options: [
        { value: '3dLibrary', name: 'tabs.scan_library' },
        { value: 'image', name: 'tabs.scan_image' },
        { value: 'text', name: 'tabs.scan_question' },
      ],
      cancel: 'button.cancel',
    });
    if (type) await this.openPartner({ Action: 'scanAnything', type });
  }

  private async openPartner(target: HandOver): Promise<void> {
    await (await this.lumora()).navigateToLumora(target);
  }

  private notifyOpenPage(event: string): void {
    this.element
      .querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)')
      ?.dispatchEvent(new CustomEvent(event));
  }
}

const TabsPageModule: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      { path: 'home', loadChildren: () => import('../../home/home/home.page') },
      { path: 'messages', loadChildren: () => import('../../messaging/messages/messages.page') },
      {
        path: 'my-class',
        loadChildren: () => import('../../attendance/classes/my-class/my-class.page'),
      },
      {
        path: 'student-class',
        loadChildren: () => import('../../attendance/classes/student-class/student-class.page'),
      },
      { path: 'learn', loadChildren: () => import('../../learning/courses/learning.page') },
      { path: 'events', loadChildren: () => import('../../news/events/events.page') },
      { path: 'account', loadChildren: () => import('../../home/account/account.page') },
      { path: 'lumora', loadChildren: () => import('../lumora/lumora.page') },
      { path: '', redirectTo: '/tabs/home', pathMatch: 'full' },
    ],
  },
];

export default TabsPageModule;
