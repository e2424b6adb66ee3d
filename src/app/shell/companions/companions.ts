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
import { leadByEnterKey } from './enter-key';
import { guardTaps } from './guard-taps';
import { leadScreenReader } from './lead-screen-reader';
import { guardDialogs } from './open-dialogs';
import { queuePageChanges } from './page-changes';
import { SideMenu } from './menu/side-menu';
import { PushNotificationHandler } from './push/push-notification-handler';
import { isBeforeSignIn } from '../before-sign-in';
import { loadHome } from '../load-home';

/** What runs beside the pages. It is loaded once the first page stands, so as not to delay it. */
@Component({
  selector: 'app-companions',
  imports: [SideMenu],
  template: `
    <!-- Made anew for another language: a menu keeps the side from which it can be drawn out. -->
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
        if (!this.isAboutConnection(event)) void closeOverlays();
        // By the browser's own way back, after a sign-out.
        if (event.navigationTrigger === 'popstate' && !this.mayOpen(event.url))
          this.bus.publish('user:logout');
      });
    leadScreenReader();
    guardDialogs();
    guardTaps(this.router);
    leadByEnterKey();
    inject(Connection).start();
    inject(PushNotificationHandler).start();
    // Opens the file if the app was started by a tap on the notification of a download.
    if (isAndroid()) inject(Downloader);
    // Home follows a sign-in: its code comes while the user types.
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

  /** Below the offline page all stays as it was. */
  private isAboutConnection({ url }: NavigationStart): boolean {
    return url === '/errors' || this.router.url === '/errors';
  }

  /** Without a sign-in: what the landing page leads to. */
  private mayOpen(address: string): boolean {
    return (
      !!this.user.getAccessToken() || isBeforeSignIn(address) || address.startsWith('/static-page/')
    );
  }

  /** The school may have changed its language, name or pictures; the landing page asks by itself. */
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
