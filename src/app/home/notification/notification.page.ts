import { Component, inject, input, linkedSignal, numberAttribute } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { notificationsOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CalendarDatePipe } from '../../core/dates/date-pipes';
import { listOf } from '../../core/http/reply';
import { ListEnd } from '../../core/loading/list-end';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { PagedList } from '../../core/lists/paged-list';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { ServerMarkup } from '../../core/ui/server-markup';
import { UserPicture } from '../../core/ui/user-picture';
import { UserService } from '../../core/user/user.service';
import { NotificationItem, destinationOf } from './notification-item';
import { NotificationService } from './notification.service';

@Component({
  selector: 'page-notification',
  imports: [
    CalendarDatePipe,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    ListEnd,
    PageHeader,
    RenewalFailed,
    ServerMarkup,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './notification.page.html',
  styleUrl: './notification.page.css',
})
export class NotificationPage {
  private readonly service = inject(NotificationService);
  private readonly navigation = inject(NavController);

  /** The number of unread notifications when the page opened. They are the first rows. */
  readonly count = input(0, { transform: numberAttribute });
  readonly unread = linkedSignal(() => this.count() || 0);
  readonly emptyIcon = notificationsOutline;
  readonly destinationOf = destinationOf;

  readonly notifications = new PagedList((page) =>
    this.service.loadNotifications(page).pipe(
      map(listOf('notifications')),
      map((notifications) => notifications.map((record) => new NotificationItem(record))),
    ),
  );

  constructor() {
    const messages = inject(TopicBus).on('message:received').pipe(takeUntilDestroyed());
    if (!inject(UserService).getAccessToken()) return;
    this.notifications.restart();
    messages.subscribe(() => void this.refresh());
  }

  /** New notifications are the first rows. Their number is added to `unread`. */
  private async refresh(): Promise<void> {
    const known = new Set(this.notifications.rows().map((row) => JSON.stringify(row)));
    // Before the first reply, nobody knows which notifications are new.
    const hasLoaded = known.size > 0 || this.notifications.empty();
    await this.notifications.refreshAll();
    if (!hasLoaded) return;
    const rows = this.notifications.rows();
    const newCount = rows.findIndex((row) => known.has(JSON.stringify(row)));
    this.unread.update((count) => count + (newCount < 0 ? rows.length : newCount));
  }

  clickNotification(notification: NotificationItem): void {
    const destination = destinationOf(notification);
    if (destination)
      void this.navigation.navigateForward(destination.route, { state: destination.state });
  }
}

const NotificationPageModule: Routes = [{ path: '', component: NotificationPage }];

export default NotificationPageModule;
