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

/** Unsaved text that news takes away: it closes dialogs, and replaces other news. */
const UNSAVED_BELOW_NEWS = 'ion-modal .unsaved, page-announcements-details .unsaved';

/** Takes what the school server pushes to the phone to the screen that it is about. */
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

  start(): void {
    this.push.token.subscribe((address) => this.takeAddress(address));
    this.push.received.subscribe((message) => void this.takeArrival(message));
    // The app may have just been started by the tap: its first screen comes first.
    this.push.tapped.pipe(delay(5000)).subscribe((message) => this.takeTap(message));
    this.notifications.tapped.subscribe((message) => this.takeTap(message, message.body ?? ''));
    // A browser gets no pushes, so it need not ask its user for them.
    if (isPhone())
      this.initialize().catch((error: unknown) =>
        console.info('No registration for pushes:', error),
      );
  }

  /** Home tells the school's server the address that it finds; a new one may come later. */
  private takeAddress(device_id: string): void {
    const known = this.user.getDevice()?.device_id;
    const device_type = isIos() ? 'ios' : 'android';
    this.user.setDevice({ device_id, device_type });
    if (device_id === known || !this.user.getAccessToken()) return;
    this.user.addDevice(device_id, device_type).subscribe({
      error: (error: unknown) => console.info('Pushes have to wait for the next start:', error),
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

  private async takeArrival(message: PushMessage): Promise<void> {
    const push = dataOf(message);
    const now = this.situation(push);
    await this.carryOut(planForArrival(push, now), push, message);
  }

  /** One after the other: a tap may change the school while the one before still opens its pages. */
  private takeTap(message: PushMessage, text?: string): void {
    // Read before this push has its turn: the app may be asking about an earlier push.
    const answer = this.common.discardAnswer;
    this.lastTap = this.lastTap
      .catch(() => undefined)
      .then(async () => {
        const discards = await answer;
        if (discards !== false) await this.followTap(message, discards, text);
      });
  }

  private async followTap(message: PushMessage, discards?: boolean, text?: string): Promise<void> {
    // Who must choose a new password does that first.
    if (this.router.url === '/change-password' && isSet(this.user.IsPasswordResetRequired()))
      return;
    let push = dataOf(message);
    // Only news opens above the pages that are there; anything else closes them.
    const keepsPages = push.target === 'show_news' && !this.isFromOtherSchool(push);
    const unsaved = keepsPages ? UNSAVED_BELOW_NEWS : '.unsaved';
    const isLost = () =>
      [...document.querySelectorAll(unsaved)].some(
        // The user has just agreed to discard what is on the screen.
        (part) => !discards || part.closest('.ion-page-hidden'),
      );
    if (!(await this.common.mayDiscard(isLost))) return;
    const isAtHome = this.router.url === '/tabs/home' && !this.isFromOtherSchool(push);
    // A school that the phone does not keep has nothing to show: the user finds himself at home.
    if (this.isFromOtherSchool(push) && !(await this.switchSchool(push))) push = {};
    if (!this.user.getAccessToken()) return;
    const plan = planForTap(push, this.situation(push, text));
    await this.carryOut(plan, push, message);
    // Home loads by itself only as it opens.
    if (isAtHome && plan.pages?.at(-1)?.address === '/tabs') this.bus.publish('home:outdated');
  }

  private async carryOut(plan: PushPlan, push: PushData, message: PushMessage): Promise<void> {
    if (plan.notify) await this.notifications.show(message);
    if (plan.pages) await this.clearTheView();
    for (const { address, state } of plan.pages ?? [])
      if (address === '/tabs') await this.homeTab.open();
      else {
        // The router takes no notice of an address that is open already, whatever comes with it.
        if (this.router.url === address) await this.navigation.pop();
        await this.navigation.navigateForward(address, { state: { ...state, ofPush: true } });
      }
    for (const topic of plan.topics ?? []) this.bus.publish(topic, push);
  }

  /** What lies open above the pages would hide the one that the user asked for. */
  private async clearTheView(): Promise<void> {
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

  /** False, with nothing changed, when the phone does not keep the school. */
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

/** Some phones hand over the record, others its text. */
const dataOf = ({ data }: PushMessage) =>
  (typeof data === 'string' ? JSON.parse(data) : (data ?? {})) as PushData;
