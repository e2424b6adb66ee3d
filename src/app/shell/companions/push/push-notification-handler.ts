import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { delay } from 'rxjs';
import { TopicBus } from '../../../core/bus/topic-bus';
import { closeOverlays } from '../../../core/feedback/close-overlays';
import { CommonService } from '../../../core/feedback/common.service';
import { isSet } from '../../../core/http/reply';
import { LocalNotifications } from '../../../core/platform/local-notifications';
import { onReturn } from '../../../core/platform/outside';
import { isIos, isPhone } from '../../../core/platform/platform';
import { Push, PushMessage } from '../../../core/platform/push';
import { MultiSchoolService } from '../../../core/school/multi-school.service';
import { AppSettings } from '../../../core/settings/app-settings';
import { PersistentStore } from '../../../core/store/persistent-store';
import { UserService } from '../../../core/user/user.service';
import { HomeTab } from '../../../core/user/home-tab';
import { ShownRoute } from '../../../transport/track/shown-route';
import {
  isRecipient,
  planForArrival,
  planForTap,
  PushData,
  PushPlan,
  Situation,
} from './push-plan';

/** Unsaved text that would be lost when news opens: it closes modals, and replaces other news. */
const UNSAVED_BELOW_NEWS = 'ion-modal .unsaved, page-announcements-details .unsaved';

/** Handles the push notifications of the school's server. A tap on a push opens the page for it. */
@Service()
export class PushNotificationHandler {
  private readonly push = inject(Push);
  private readonly notifications = inject(LocalNotifications);
  private readonly user = inject(UserService);
  private readonly schools = inject(MultiSchoolService);
  private readonly store = inject(PersistentStore);
  private readonly bus = inject(TopicBus);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly homeTab = inject(HomeTab);
  private readonly menus = inject(MenuController);
  private readonly shownRoute = inject(ShownRoute);
  private readonly common = inject(CommonService);
  private lastTap: Promise<void> = Promise.resolve();

  constructor() {
    // Pushes that arrive in the background don't reach the app, so the open page may lack new messages.
    onReturn(() => {
      this.bus.publish('message:received');
      this.bus.publish('chat:received');
    });
  }

  start(): void {
    this.push.token.subscribe((token) => this.saveToken(token));
    this.push.received.subscribe((message) => void this.handleArrival(message));
    // The tap may have started the app. Then its first page needs some time to open.
    this.push.tapped.pipe(delay(5000)).subscribe((message) => this.handleTap(message));
    this.notifications.tapped.subscribe((message) => this.handleTap(message, message.body ?? ''));
    // Browsers get no pushes, so the app doesn't ask for the permission there.
    if (isPhone())
      this.initialize().catch((error: unknown) =>
        console.info('Could not register for pushes:', error),
      );
  }

  /** The home page sends the saved token to the school's server. If the token changes later, this method sends it. */
  private saveToken(device_id: string): void {
    const oldToken = this.user.getDevice()?.device_id;
    const device_type = isIos() ? 'ios' : 'android';
    this.user.setDevice({ device_id, device_type });
    if (device_id === oldToken || !this.user.getAccessToken()) return;
    this.user.addDevice(device_id, device_type).subscribe({
      error: (error: unknown) =>
        console.info('Could not send the push token before the next start:', error),
    });
  }

  private async initialize(): Promise<void> {
    const permission = await this.push.permission();
    if (permission === 'prompt') await this.push.requestPermission();
    else if (permission !== 'granted') return;
    void this.checkLocalNotificationPermission();
    await this.push.register();
  }

  private async checkLocalNotificationPermission(): Promise<void> {
    if ((await this.notifications.permission()) === 'prompt')
      await this.notifications.requestPermission();
  }

  private async handleArrival(message: PushMessage): Promise<void> {
    const push = dataOf(message);
    const now = this.situation(push);
    await this.execute(planForArrival(push, now), push, message);
  }

  /** Handles taps one after the other, because a tap can switch the school while an earlier tap opens its pages. */
  private handleTap(message: PushMessage, text?: string): void {
    // If the app is asking "Discard changes ?" now, the answer also counts for this push. Read it here,
    // because `discardAnswer` is undefined again when it is the turn of this push.
    const answer = this.common.discardAnswer;
    this.lastTap = this.lastTap
      .catch(() => undefined)
      .then(async () => {
        const hasDiscarded = await answer;
        if (hasDiscarded !== false) await this.followTap(message, hasDiscarded, text);
      });
  }

  private async followTap(
    message: PushMessage,
    hasDiscarded?: boolean,
    text?: string,
  ): Promise<void> {
    // Users who must change their password do that first.
    if (this.router.url === '/change-password' && isSet(this.user.IsPasswordResetRequired()))
      return;
    let push = dataOf(message);
    // News of the current school opens above the open pages. All other pushes close these pages.
    const opensAbovePages = push.target === 'show_news' && !this.isFromOtherSchool(push);
    const unsaved = opensAbovePages ? UNSAVED_BELOW_NEWS : '.unsaved';
    const losesInput = () =>
      [...document.querySelectorAll(unsaved)].some(
        // The user has just agreed to discard the input on the visible page.
        (part) => !hasDiscarded || part.closest('.ion-page-hidden'),
      );
    if (!(await this.common.mayDiscard(losesInput))) return;
    const isAtHome = this.router.url === '/tabs/home' && !this.isFromOtherSchool(push);
    // If the school is not saved on the phone, the home page opens instead.
    if (this.isFromOtherSchool(push) && !(await this.switchSchool(push))) push = {};
    if (!this.user.getAccessToken()) return;
    const plan = planForTap(push, this.situation(push, text));
    await this.execute(plan, push, message);
    // The home page only loads its data when it opens. If it is already open, it must reload.
    if (isAtHome && plan.pages?.at(-1)?.address === '/tabs') this.bus.publish('home:outdated');
  }

  private async execute(plan: PushPlan, push: PushData, message: PushMessage): Promise<void> {
    if (plan.notify) await this.notifications.show(message);
    if (plan.pages) await this.closeOverlaysAndMenu();
    for (const { address, state } of plan.pages ?? [])
      if (address === '/tabs') await this.homeTab.open();
      else {
        // The router ignores an address that is already open, even if the state is new.
        if (this.router.url === address) await this.navigation.pop();
        // The push may be about another child than the chosen one: see `ChosenChild.mayBeAnother`.
        await this.navigation.navigateForward(address, { state: { ...state, ofPush: true } });
      }
    for (const topic of plan.topics ?? []) this.bus.publish(topic, push);
  }

  /** Modals and the side menu would cover the new page. */
  private async closeOverlaysAndMenu(): Promise<void> {
    await closeOverlays();
    await this.menus.close();
  }

  private situation(push: PushData, text?: string): Situation {
    return {
      fromOtherSchool: this.isFromOtherSchool(push),
      forUser:
        !!this.user.getAccessToken() && isRecipient(push, this.user.getMasterUserId(), isIos()),
      role: this.user.getRole(),
      page: this.router.url,
      shownRoute: this.shownRoute.id,
      text,
    };
  }

  private isFromOtherSchool({ school_id }: PushData): boolean {
    if (!AppSettings.MULTI_SCHOOL_MODE) return false;
    return Number(this.store.get('current_school_id')) !== parseInt(String(school_id));
  }

  /** Returns false and changes nothing if the school is not saved on the phone. */
  private async switchSchool({ school_id }: PushData): Promise<boolean> {
    const id = parseInt(String(school_id));
    if (!this.schools.getLoggedInSchools()?.[id]) return false;
    await this.schools.switchSchoolById(id);
    if (this.user.getAccessToken()) {
      this.bus.publish('home_reload');
      await this.homeTab.open();
    } else await this.navigation.navigateRoot('/tutorial', { replaceUrl: true });
    return true;
  }
}

/** Some phones pass an object, others its JSON text. */
const dataOf = ({ data }: PushMessage) =>
  (typeof data === 'string' ? JSON.parse(data) : (data ?? {})) as PushData;
