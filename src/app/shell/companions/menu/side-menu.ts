import { Component, computed, inject, input, resource, signal, viewChild } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenu } from '@ionic/angular/ion-menu';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import {
  calendar,
  chevronDownSharp,
  chevronUpSharp,
  exit,
  home,
  key,
  language,
  megaphone,
  moon,
  notifications,
  school,
  sunny,
  swapHorizontalSharp,
} from 'ionicons/icons';
import { catchError, merge, of, throwError } from 'rxjs';
import { TopicBus } from '../../../core/bus/topic-bus';
import { CommonService } from '../../../core/feedback/common.service';
import { statusOf } from '../../../core/http/reply';
import { AppInfo } from '../../../core/platform/app-info';
import { SchoolService } from '../../../core/school/school.service';
import { AppSettings } from '../../../core/settings/app-settings';
import { PersistentStore } from '../../../core/store/persistent-store';
import { SyncStore } from '../../../core/store/sync-store';
import { SwitchLanguage } from '../../../core/texts/switch-language';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { SchoolLogo } from '../../../core/ui/school-logo';
import { UserPicture } from '../../../core/ui/user-picture';
import { Account } from '../../../core/user/accounts';
import { roleOf } from '../../../core/user/role';
import { UserService } from '../../../core/user/user.service';
import { VoblyAuthProvider } from '../../../core/user/vobly-auth.provider';
import { AccountChange } from '../../account-change';

addIcons({
  calendar,
  chevronDownSharp,
  chevronUpSharp,
  exit,
  home,
  key,
  language,
  megaphone,
  moon,
  notifications,
  school,
  sunny,
  swapHorizontalSharp,
});

/** Shows the current account and school. Users open pages, change to another account and sign out here. */
@Component({
  selector: 'side-menu',
  imports: [
    IonBadge,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonMenu,
    SchoolLogo,
    SwitchLanguage,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './side-menu.html',
  styleUrl: './side-menu.css',
})
export class SideMenu {
  private readonly user = inject(UserService);
  private readonly school = inject(SchoolService);
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);
  private readonly common = inject(CommonService);
  private readonly accountChange = inject(AccountChange);
  private readonly learningService = inject(VoblyAuthProvider);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly menus = inject(MenuController);
  private readonly menu = viewChild.required(IonMenu);

  /** If false, the menu can't open, and contains no data of any user. */
  readonly enabled = input.required<boolean>();
  /** Whether the school lets users choose their notifications. */
  readonly notificationSettings = input(false);

  readonly roleOf = roleOf;
  readonly manySchools = AppSettings.MULTI_SCHOOL_MODE;
  readonly languageSwitching = AppSettings.INAPP_LANGUAGE_SWITCHING;
  readonly version = resource({ loader: inject(AppInfo).version });
  readonly stored = resource({
    params: () => this.enabled() || undefined,
    loader: () => Promise.resolve(this.loadMenuData()),
  });
  readonly current = computed(() => this.stored.value()?.account);
  readonly accounts = computed(() => this.stored.value()?.accounts ?? []);
  /** The access token of the account that has last opened the menu. */
  private readonly openedBy = signal<string | undefined>(undefined);
  /** Whether this account has the learning service. An error reply means no. Without a reply, the menu asks again. */
  readonly learning = rxResource({
    params: this.openedBy,
    stream: () =>
      this.learningService.address
        ? of(true)
        : this.learningService
            .fetchKeys()
            .pipe(
              catchError((error: unknown) =>
                statusOf(error) ? of(false) : throwError(() => error),
              ),
            ),
  });
  readonly choosingAccount = signal(false);
  readonly darkMode = signal(this.syncStore.getItem('isDarkMode') === 'true');

  constructor() {
    const bus = inject(TopicBus);
    merge(bus.on('school:load'), bus.on('load:menu'), bus.on('home_reload'))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.stored.reload());
  }

  checkForLearning(): void {
    this.openedBy.set(this.user.getAccessToken());
    if (this.learning.error()) this.learning.reload();
  }

  toggleswapOption(): void {
    if (this.accounts().length > 1) this.choosingAccount.update((open) => !open);
  }

  isCurrent(account: Account): boolean {
    return account.id === this.current()?.id && roleOf(account.role) === this.current()?.role;
  }

  async close(): Promise<void> {
    // The UI kit ignores `close()` while the menu is still opening.
    while (await this.menus.isAnimating()) await new Promise(requestAnimationFrame);
    await this.menu().close();
  }

  async open(address: string): Promise<void> {
    await this.close();
    // The list of announcements closes the announcement above it, and its unsaved comment would be lost.
    const isCommentLost = () =>
      address === '/announcements' &&
      !!document.querySelector('page-announcements-details .unsaved');
    if (await this.common.mayDiscard(isCommentLost)) await this.navigation.navigateForward(address);
  }

  /** Opens a page and closes all others. */
  async openAsRoot(address: string): Promise<void> {
    if (!(await this.confirmLeaving())) return;
    // `navigateRoot` to the open address does nothing now, but then the next navigation closes all pages.
    if (this.router.url !== address)
      await this.navigation.navigateRoot(address, { replaceUrl: true });
  }

  changeDarkmode(): void {
    this.darkMode.update((on) => !on);
    this.syncStore.setItem('isDarkMode', String(this.darkMode()));
    this.common.darkmode(this.darkMode());
  }

  async swapProfile(account: Account): Promise<void> {
    if (await this.confirmLeaving()) await this.accountChange.swapTo(account);
  }

  async logout(): Promise<void> {
    if (await this.confirmLeaving()) await this.accountChange.signOut();
  }

  /** Closes the menu, then asks whether to discard unsaved input, if a page has any. */
  private async confirmLeaving(): Promise<boolean> {
    await this.close();
    return this.common.mayDiscard();
  }

  private loadMenuData() {
    return {
      schoolName: this.school.getSchool('name'),
      schoolLogo: this.store.get('logo_profile_url'),
      account: {
        ...this.user.getUser<Account>(),
        id: this.user.getUserId(),
        role: this.user.getRole(),
      },
      accounts: this.user.getAccounts() ?? [],
    };
  }
}
