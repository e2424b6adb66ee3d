import { Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { filter, map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { closeOverlays } from '../../core/feedback/close-overlays';
import { Downloader } from '../../core/files/downloader';
import { Failures } from '../../core/loading/failures.service';
import { Orientation } from '../../core/platform/orientation';
import { isAndroid } from '../../core/platform/platform';
import { TextSize } from '../../core/platform/text-size';
import { SchoolDetails } from '../../core/school/school-details';
import { Language } from '../../core/texts/language';
import { UserService } from '../../core/user/user.service';
import { AppUpdateManager } from './update/app-update-manager';
import { BackButton } from './back-button';
import { Connection } from './connection';
import { focusHeadings } from './focus-headings';
import { guardTaps } from './guard-taps';
import { guardDialogs } from './open-dialogs';
import { queuePageChanges } from './page-changes';
import { selectNumbers } from './select-numbers';
import { SideMenu } from './menu/side-menu';
import { PushNotificationHandler } from './push/push-notification-handler';
import { isBeforeSignIn } from '../before-sign-in';
import { loadHome } from '../load-home';

/** Starts everything that runs next to the pages. It loads after the first page, so that this page opens sooner. */
@Component({
  selector: 'app-companions',
  imports: [SideMenu],
  template: `
    <!-- A new language needs a new menu, because the menu keeps the side from which users can swipe it open. -->
    @for (language of [language()]; track language) {
      @defer (when hasMenu()) {
        <side-menu [enabled]="hasMenu()" [notificationSettings]="notificationSettings()" />
      }
    }
  `,
})
export class Companions {
  private readonly router = inject(Router);
  private readonly backButton = inject(BackButton);
  private readonly user = inject(UserService);
  private readonly failures = inject(Failures);
  private readonly schoolDetails = inject(SchoolDetails);
  private readonly bus = inject(TopicBus);

  readonly language = inject(Language).currentLangLocale;

  readonly outlet = input.required<IonRouterOutlet>();
  readonly notificationSettings = input(false);

  private readonly address = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(() => this.router.url),
    ),
    { initialValue: this.router.url },
  );
  readonly hasMenu = computed(() => !isBeforeSignIn(this.address()));

  constructor() {
    this.router.events
      .pipe(filter((event) => event instanceof NavigationStart))
      .subscribe((event) => {
        if (!this.isForOfflinePage(event)) void closeOverlays();
        // After signing out, the browser's back button may lead to a page that needs an account.
        if (event.navigationTrigger === 'popstate' && !this.mayOpen(event.url))
          this.bus.publish('user:logout');
      });
    focusHeadings();
    selectNumbers();
    guardDialogs();
    guardTaps(this.router);
    inject(Connection).start();
    inject(PushNotificationHandler).start();
    // If a tap on a download's notification has started the app, `Downloader` opens the file.
    if (isAndroid()) inject(Downloader);
    // Loads home's code while the user is still signing in.
    effect(() => /^\/(login|demo-login|otp)/.test(this.address()) && void loadHome());
    void inject(Orientation).lockPortrait();
    void inject(TextSize).follow();
    void inject(AppUpdateManager).checkForAppUpdate();
    void this.refreshSchool();
  }

  ngOnInit(): void {
    queuePageChanges(this.outlet());
    void this.backButton.start();
  }

  /** The offline page only covers the app, so the dialogs below it stay open. */
  private isForOfflinePage({ url }: NavigationStart): boolean {
    return url === '/errors' || this.router.url === '/errors';
  }

  /** Signed-out users can open only the pages before the sign-in, and the school's information pages. */
  private mayOpen(address: string): boolean {
    return (
      !!this.user.getAccessToken() || isBeforeSignIn(address) || address.startsWith('/static-page/')
    );
  }

  /** The school may have changed its language, name or pictures. The landing page loads them itself. */
  private async refreshSchool(): Promise<void> {
    if (!this.user.getAccessToken()) return;
    try {
      await this.schoolDetails.refresh();
      this.bus.publish('school:load');
    } catch (error) {
      this.failures.mention(error, { forbidden: 'stay' });
    }
  }
}
